// Builds elements from dictionary data. Nothing here reads a text as HTML, and nothing trusts the data's shape.
'use strict'

const isObject = value => value !== null && typeof value == 'object' && !Array.isArray(value)
const textOf = value => (typeof value == 'string' || typeof value == 'number' ? String(value).trim() : '')
const listOf = value => (Array.isArray(value) ? value : value == null ? [] : [value])
const textsOf = value => listOf(value).map(textOf).filter(Boolean)
const objectsOf = value => listOf(value).filter(isObject)

const isWebAddress = text => /^https?:\/\/\S+$/i.test(text)
// Half a surrogate pair would make encodeURIComponent throw.
const escaped = text => encodeURIComponent(text.replace(/\p{Surrogate}/gu, '\uFFFD'))

// The language whose font and punctuation a text wants.
function languageOf(text) {
  if (/[\p{sc=Hiragana}\p{sc=Katakana}]/u.test(text)) return 'ja'
  if (/\p{sc=Hangul}/u.test(text)) return 'ko'
  const han = text.match(/\p{sc=Han}/gu)?.length ?? 0
  const latinWords = text.match(/\p{sc=Latin}+/gu)?.length ?? 0
  return han > 0 && han >= latinWords ? 'zh' : 'en'
}

// h('a.big', {href: '…'}, 'text', node, [more]). Empty children leave no trace.
function h(name, ...children) {
  const [tag, ...classes] = name.split('.')
  const node = document.createElement(tag || 'div')
  if (classes.length) node.className = classes.join(' ')
  for (const child of children.flat(Infinity)) {
    if (!child) continue
    if (typeof child == 'string' || child instanceof Node) node.append(child)
    else for (const [key, value] of Object.entries(child)) node.setAttribute(key, value)
  }
  return node
}

// Like h, but nothing when it would be empty.
function box(name, ...children) {
  const node = h(name, children)
  return node.hasChildNodes() ? node : null
}

// A text in an element that names its language; nothing for an empty one.
function written(name, value) {
  const text = textOf(value)
  return text ? h(name, { lang: languageOf(text) }, text) : null
}

const wordHref = word => 'link:' + escaped(word)
const wikiHref = term => 'app:bk:' + escaped(term)
const wordLink = word => h('a.word', { href: wordHref(word), lang: languageOf(word) }, word)

// A group below a line, with a caption or without.
function group(caption, ...children) {
  const body = box('', children)
  return body && h('section', written('h2', caption), body)
}

function picture(address, description) {
  const image = h('img', { src: address, alt: description, draggable: 'false' })
  image.onload = () => image.classList.add('loaded')
  image.onerror = () => image.replaceWith(h('span.missing', '图片加载失败'))
  return image
}
