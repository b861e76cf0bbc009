// Looking words up and saving them.
const all = (selector, within = document) => [...within.querySelectorAll(selector)]

function make(tag, properties, ...children) {
  const element = Object.assign(document.createElement(tag), properties)
  element.append(...children)
  return element
}

const speaker = (word, type) => make('a', { className: 'icon speaker', href: `speech:${encodeURIComponent(word)}&type=${type}`, ariaLabel: '发音' })
const wordPage = word => `kldict://carvile/query?q=${encodeURIComponent(word)}`

/** The words saved from this lesson that the wordbook still holds. */
async function savedWords() {
  const words = await app.kept('words', [])
  const held = await Promise.all(words.map(app.isSaved))
  return words.filter((_, index) => held[index])
}

/** Makes a bookmark button show and change whether the wordbook holds the word. */
function bindBookmark(button, word, changed = () => {}) {
  const show = async () => { button.ariaPressed = await app.isSaved(word) }
  button.onclick = async () => {
    if (await app.isSaved(word)) {
      await app.forget(word)
    } else {
      await app.save(await app.lookUp(word))
      await app.keep('words', [...new Set([...await app.kept('words', []), word])])
    }
    await show()
    changed()
  }
  show()
  return button
}

/** The card that rises from the bottom with a word's meanings. */
const wordCard = {
  get isOpen() { return document.querySelector('.word-card') !== null },

  close() {
    document.querySelector('.word-card')?.remove()
    document.querySelector('.chosen')?.classList.remove('chosen')
  },

  async open(span, sentence, position, onSaved) {
    this.close()
    span.classList.add('chosen')
    const { word, phonetic, translation = '词典里没有这个词' } = await app.lookUp(span.textContent.toLowerCase())
    if (!span.classList.contains('chosen')) return
    const meanings = translation.split('\n').slice(0, 3).map(line => {
      const [, part = '', meaning] = line.match(/^([a-z]+\.)?\s*(.*)/)
      return make('p', { className: 'meaning' }, part && make('i', {}, part), meaning)
    })
    const more = make('a', { className: 'plain', href: wordPage(word) }, '完整释义')
    const card = make('aside', { className: 'word-card' },
      make('div', { className: 'head' }, make('b', { lang: 'en' }, word),
        bindBookmark(make('button', { className: 'icon bookmark', ariaLabel: '加入单词本' }), word, onSaved)),
      make('div', { className: 'sounds' }, speaker(word, 1), `英 ${phonetic ? `[${phonetic}]` : ''}`, speaker(word, 2), '美', more),
      ...meanings)
    document.querySelector('.word-card')?.remove()
    document.body.append(card)
    const uncover = () => scrollBy({ top: Math.max(0, span.getBoundingClientRect().bottom + 40 - innerHeight + card.offsetHeight), behavior: 'smooth' })
    uncover()

    const found = await app.phraseAt(sentence, position)
    if (!found.phrase || !card.isConnected) return
    card.append(make('a', { className: 'phrase', href: wordPage(found.phrase) }, make('b', { lang: 'en' }, found.phrase), found.translation))
    uncover()
  },
}

/** Makes each word of a sentence one that can be tapped. */
function splitIntoWords(paragraph, onTap) {
  const sentence = paragraph.textContent
  paragraph.replaceChildren(...[...sentence.matchAll(/([A-Za-z']+)|[^A-Za-z']+/g)].map(({ 0: text, 1: word, index }) =>
    word ? make('span', { className: 'word', onclick: event => onTap(event.target, sentence, index) }, text) : text))
}
