// The pieces that recur in all dictionaries: entries, their senses and examples, and lists of words.
// Their shapes are described in docs/dictionary-entries.md.
'use strict'

const speechCodes = { zh: 'chn', en: 'eng', ja: 'jap', ko: 'ko', fr: 'fr' }

// Decides what a section has room for, and remembers whether anything was left out.
class Room {
  constructor(full) {
    this.full = full
    this.cut = false
  }

  // Hiding a single item behind a button as high as itself would gain nothing.
  take(items, count) {
    if (this.full || items.length <= count + 1) return items
    this.cut = true
    return items.slice(0, count)
  }
}

function glossSeparator(glosses) {
  return ['zh', 'ja'].includes(languageOf(glosses.join(' '))) ? '，' : '; '
}

// Remarks in brackets, such as "(literary)", step back behind the meaning.
const withAsides = gloss => gloss.split(/(\([^()]*\))/).map((piece, i) => (i % 2 ? h('span.aside', piece) : piece))

function glossLine(sense, { linked }) {
  const glosses = textsOf(sense.gloss)
  const separator = glossSeparator(glosses)
  const language = languageOf(glosses.join(' '))
  const pieces = glosses.map((gloss, i) => {
    const ending = i < glosses.length - 1 ? separator : ''
    // A short Chinese meaning is never broken inside; a long one flows like any text.
    const whole = language == 'zh' && gloss.length <= 12
    return h(whole ? 'span.gloss' : 'span', linked ? wordLink(gloss) : withAsides(gloss), ending)
  })
  return box('p', { lang: language }, pieces, written('span.note', sense.note))
}

function example({ text, translation }, { sentenceLanguage }) {
  const pieces = textOf(text).split('*')
  const sentence = pieces.join('')
  if (!sentence) return null
  const language = sentenceLanguage ?? languageOf(sentence)
  const href = `audio:${escaped(sentence)}&le=${speechCodes[language]}`
  return h('.example',
    h('p', { lang: language }, pieces.map((piece, i) => (i % 2 ? h('b', piece) : piece)),
      // The word joiner keeps the loudspeaker from standing alone on a line.
      '\u2060', h('a.speaker', { href, 'aria-label': '朗读例句' })),
    written('p.translation', translation))
}

function senseList(senses, room, options) {
  const shown = room.take(senses, options.senses ?? Infinity).map(sense =>
    box('li', glossLine(sense, options), objectsOf(sense.examples).map(item => example(item, options))))
  return box(senses.length > 1 ? 'ol.senses.counted' : 'ol.senses', shown)
}

// "record" is stressed one way as a noun and another as a verb.
function accents({ ukphone, usphone }) {
  const spoken = [['英', ukphone], ['美', usphone]].filter(([, signs]) => textOf(signs))
  return box('dd.accents', spoken.map(([name, signs]) => h('span', `${name} [${textOf(signs)}]`)))
}

// One column for the parts of speech and one for the meanings, so that every line starts at the same two edges.
function parts(entry, room, options) {
  const all = objectsOf(entry.trs)
  const labelled = all.some(part => textOf(part.pos) || textOf(part.field))
  const rows = room.take(all, options.parts ?? Infinity).map(part => {
    const senses = senseList(objectsOf(part.senses), room, options)
    const label = written('dt', part.pos) ?? written('dt.field', part.field) ?? h('dt')
    return senses && [accents(part), labelled && label, h('dd', senses)]
  })
  return box(labelled ? 'dl.parts.labelled' : 'dl.parts', rows)
}

function facts(entry) {
  const common = Math.min(5, Math.floor(Number(entry.common)) || 0)
  const dots = common > 0 && h('.common', { role: 'img', 'aria-label': `常用度 ${common}/5` },
    '常用', [1, 2, 3, 4, 5].map(n => h(n <= common ? 'i.on' : 'i')))
  // Four tags always fit beside the dots. More are shared out evenly, so that none is left alone on its line.
  const tags = textsOf(entry.tags).map(tag => h('span', tag))
  const first = tags.length > 4 ? Math.ceil(tags.length / 2) : tags.length
  return box('.facts', box('.tags', box('p', tags.slice(0, first)), box('p', tags.slice(first))), dots)
}

// "went" says that it is the past tense of "go", and what "go" means; "us" leads on to "US".
function lemmas(entry) {
  return [...objectsOf(entry.lemmas), ...objectsOf(entry.alike)].filter(lemma => textOf(lemma.word)).map(lemma =>
    h('a.lemma', { href: wordHref(textOf(lemma.word)) },
      h('p', written('span.word', lemma.word), textOf(lemma.relation) && ` 的${textOf(lemma.relation)}`),
      written('p.translation', lemma.trans)))
}

function namedValues(values) {
  return box('.forms', values.filter(([, value]) => value).map(([name, value]) => h('', h('span.name', name), value)))
}

function forms(entry) {
  return namedValues([
    ...objectsOf(entry.forms).map(form => [textOf(form.name), written('span', form.word)]),
    ['繁体', written('span', entry.traditional)],
    ['量词', written('span', textsOf(entry.measures).join('、'))],
  ])
}

// What tells one entry of a word from the next: its reading, and its spelling where that differs.
function reading(entry, all) {
  const spellings = new Set(all.map(each => textOf(each['return-phrase'])))
  const phone = textOf(entry.phone)
  return box('h3', spellings.size > 1 && written('span.spelling', entry['return-phrase']), phone && h('span', phone))
}

// options: {main, linked, sentenceLanguage} and how many {entries, parts, senses} a section shows.
function entries(model, room, options) {
  const all = objectsOf(model.word).filter(entry => objectsOf(entry.trs).length || objectsOf(entry.lemmas).length)
  return room.take(all, options.entries ?? Infinity).map(entry =>
    box('article',
      all.length > 1 && reading(entry, all),
      options.main && facts(entry),
      parts(entry, room, options),
      options.main && [group('', lemmas(entry)), group('', forms(entry))]))
}

// Rows that lead to a word, each with its meaning.
function pairs(items, room, count) {
  const rows = room.take(objectsOf(items).filter(pair => textOf(pair.word)), count).map(pair =>
    h('a.pair', { href: wordHref(textOf(pair.word)) }, written('span.word', pair.word),
      written('span.translation', pair.trans)))
  return box('.pairs', rows)
}

// The entry as the wordbook keeps it: a line for each part of speech, joined by backslash and n.
function definitionText(model) {
  const lines = objectsOf(model.word).flatMap(entry => objectsOf(entry.trs)).map(part => {
    const glosses = objectsOf(part.senses).flatMap(sense => textsOf(sense.gloss))
    const label = textOf(part.pos) || (textOf(part.field) && `[${textOf(part.field)}]`)
    return glosses.length ? `${label} ${glosses.join(glossSeparator(glosses))}`.trim() : ''
  })
  return lines.filter(Boolean).join('\\n')
}
