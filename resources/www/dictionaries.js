// How each dictionary is drawn. A dictionary names the keys that it reads; a model with none of them, like one of an
// unknown dictionary, is drawn as plain data. `more` titles the button to what a section has no room for.
'use strict'

const mainDictionary = sentenceLanguage => ({
  keys: ['word'],
  draw: (model, room) => entries(model, room, { main: true, sentenceLanguage }),
  wordbook: definitionText,
})

const explainingDictionary = options => ({
  keys: ['word'],
  more: '查看完整释义',
  draw: (model, room) => entries(model, room, { entries: 2, parts: 3, senses: 3, ...options }),
})

function roots(model, room) {
  return room.take(objectsOf(model.roots), 1).map(root =>
    h('.root', box('p', written('b', root.root), written('span.note', root.meaning)),
      box('.chips', room.take(textsOf(root.words), 6).map(wordLink))))
}

function encyclopediaEntry(model, room) {
  const title = textOf(model.title)
  const image = textOf(model.image)
  const chapters = objectsOf(model.sections)
  if (!room.full) {
    room.cut = true
    return written('p.prose', model.summary)
  }
  return [
    written('h1', title),
    isWebAddress(image) && h('.figure.wide', picture(image, title)),
    written('p.prose', model.summary),
    group('', box('dl.table', objectsOf(model.facts).map(fact =>
      [h('dt', textOf(fact.name)), written('dd', fact.value) ?? h('dd')]))),
    chapters.map(chapter => group(chapter.title, textsOf(chapter.paragraphs).map(text => written('p.prose', text)))),
    group('相关词条', box('.chips',
      textsOf(model.related).map(term => h('a.word', { href: wikiHref(term), lang: languageOf(term) }, term)),
      title && h('a.word', { href: wikiHref(title) + '&wikisearch' }, '更多…'))),
  ]
}

function encyclopediaList(model, room) {
  const items = room.take(objectsOf(model.items).filter(item => textOf(item.title)), 3)
  return box('.pairs', items.map(item =>
    h('a.pair.stacked', { href: wikiHref(textOf(item.title)) }, written('span.word', item.title),
      written('span.translation', item.summary))))
}

// The picture browser takes the first two pictures, and counts them as the model lists them.
function pictures(model) {
  const addresses = objectsOf(model.pic).map(pic => textOf(pic.image)).filter(isWebAddress).slice(0, 2)
  return box('.pictures', addresses.map((address, i) =>
    h('a.figure', { href: `file:picture?index=${i + 1}` }, picture(address, `图片 ${i + 1}`))))
}

function plainValue(value) {
  const text = typeof value == 'boolean' ? (value ? '是' : '否') : textOf(value)
  return isWebAddress(text) ? h('a.word', { href: text }, text) : written('p', text)
}

const isNested = value => isObject(value) || listOf(value).some(item => isObject(item) || Array.isArray(item))

// A simple value stands beside its name and a nested one below it; the simple ones come first.
function plainFields(object, room, depth) {
  const fields = Object.entries(object).filter(([name]) => name != 'more')
    .map(([name, value]) => ({ name, nested: isNested(value), content: plainData(value, room, depth + 1) }))
    .filter(field => field.content)
    .sort((a, b) => a.nested - b.nested)
  return box('dl.data', room.take(fields, 6).map(({ name, nested, content }) =>
    [h(nested ? 'dt.nested' : 'dt', name), h(nested ? 'dd.nested' : 'dd', content)]))
}

function plainData(value, room, depth = 0) {
  if (depth > 8) return null
  if (isObject(value)) return plainFields(value, room, depth)
  if (!Array.isArray(value)) return plainValue(value)
  const nested = isNested(value)
  return box(nested ? 'ul.records' : 'ul.values',
    room.take(value, nested ? 3 : 8).map(item => box('li', plainData(item, room, depth + 1))))
}

const unknownDictionary = { more: '查看全部', draw: plainData }

const dictionaries = new Map(Object.entries({
  ec: mainDictionary('en'),
  ce: mainDictionary(),
  fc: mainDictionary('fr'),
  cf: mainDictionary(),
  jc: mainDictionary('ja'),
  cj: mainDictionary(),
  kc: mainDictionary('ko'),
  ck: mainDictionary(),
  ee: explainingDictionary(),
  hh: explainingDictionary(),
  ce_new: explainingDictionary({ linked: true, senses: 5 }),
  ec21: {
    keys: ['word', 'roots'],
    more: '查看完整释义',
    draw: (model, room) => [explainingDictionary().draw(model, room), group('词根词缀', roots(model, room))],
  },
  simple: {
    keys: ['word'],
    draw: model => objectsOf(model.word).map(entry => [
      written('h1', entry['return-phrase']),
      namedValues([['英', entry.ukphone], ['美', entry.usphone], ['读音', entry.phone]].map(([name, signs]) =>
        [name, textOf(signs) && `[${textOf(signs)}]`])),
    ]),
  },
  phrs: { keys: ['phrs'], more: '更多词组短语', draw: (model, room) => pairs(model.phrs, room, 5) },
  syno: {
    keys: ['synos'],
    more: '更多同近义词',
    // How the words differ is the point here, so their lines are never cut.
    draw: (model, room) => box('.nuances',
      room.take(objectsOf(model.synos), 1).map(syno => group(syno.note, pairs(syno.words, room, 4)))),
  },
  wordform: {
    keys: ['forms', 'related'],
    more: '更多同根词',
    draw: (model, room) => [
      namedValues(objectsOf(model.forms).map(form => [textOf(form.name), textOf(form.word) && wordLink(textOf(form.word))])),
      group('同根词', pairs(model.related, room, 4)),
    ],
  },
  web_trans: {
    keys: ['translations', 'phrases'],
    more: '更多网络释义',
    draw: (model, room) => [
      glossLine({ gloss: room.take(textsOf(model.translations), 8) }, {}),
      group('短语', pairs(model.phrases, room, 3)),
    ],
    wordbook: model => definitionText({ word: { trs: { senses: { gloss: model.translations } } } }),
  },
  pic_dict: { keys: ['pic'], draw: pictures },
  baike_detail: { keys: ['title', 'summary', 'sections'], more: '查看完整词条', draw: encyclopediaEntry },
  baike_relative: { keys: ['items'], more: '更多相关词条', draw: encyclopediaList },
}))

function dictionaryFor(id, model) {
  const dictionary = dictionaries.get(id)
  return isObject(model) && dictionary?.keys.some(key => key in model) ? dictionary : unknownDictionary
}
