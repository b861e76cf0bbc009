// Makes the files of a lesson: four pages, their sound, and the two XML files that list them.
import fs from 'node:fs'
import path from 'node:path'
import { escaped } from '../texts.mjs'
import { record } from './voice.mjs'

const read = name => fs.readFileSync(new URL(name, import.meta.url), 'utf8')
const icon = name => read(`../../node_modules/framework7-icons/svg/${name}.svg`)
const each = (list, write) => list.map(write).join('\n')
const button = (text, href, kind = '') => `<a class="button ${kind}" href="${href}">${text}</a>`
const heading = (step, title, more = '') => `<header><div><small>${step}</small><h2>${title}</h2></div>${more}</header>`

const pages = {
  intro: ({ english, level, lead, words, lines }, seconds) => `<img class="scene" src="../images/scene.svg" alt="">
<header><div><small>${level} · ${lines.length} 句 · ${seconds} 秒</small><h1 lang="en">${english}</h1></div></header>
<p class="lead">${lead}</p>
<ul class="card">${each(words, ([word, meaning]) => `<li class="key"><a class="icon speaker" href="speech:${word}" aria-label="发音 ${word}"></a>
<a class="entry" href="kldict://dict/query?q=${word}"><b lang="en">${word}</b> ${meaning}</a>
<button class="icon bookmark" data-word="${word}" aria-label="生词 ${word}"></button></li>`)}</ul>
<footer>${button('开始听', 'listen.html', 'main')}</footer>`,

  listen: ({ lines }) => `${heading('点单词查词，点喇叭听这一句', '听课文', '<button class="button small" id="translations">隐藏译文</button>')}
<ol class="card">${each(lines, ([english, chinese, speaker], id) => `<li class="line" id="line-${id}">
<button class="icon speaker" aria-label="第 ${id + 1} 句"></button>
<div><p class="english" lang="en">${escaped(english)}</p><p class="chinese">${speaker ? `<i>${speaker}</i>` : ''}${chinese}</p></div></li>`)}</ol>
<footer>${button('做练习', 'practice.html', 'main')}</footer>`,

  practice: ({ lines, gaps }) => `${heading('点喇叭听一句，选出听到的词', '练一练')}
${each(gaps, ([line, word, others], index) => `<section class="card gap" data-line="${line}" data-answer="${word}">
<div class="line"><button class="icon speaker" aria-label="第 ${index + 1} 题"></button>
<p class="english" lang="en">${escaped(lines[line][0]).replace(word, `<u>${word}</u>`)}</p></div>
<div class="choices">${each([word, ...others].sort(), choice => `<button class="button small" lang="en">${choice}</button>`)}</div></section>`)}
<footer>${button('看小结', 'summary.html', 'main')}</footer>`,

  summary: ({ next }) => `${heading('<span id="greeting"></span>', '小结')}
<dl class="card figures"><div><dd id="heard">0</dd><dt>听完的遍数</dt></div><div><dd id="score">0</dd><dt>答对的题</dt></div>
<div><dd id="count">0</dd><dt>存下的词</dt></div></dl>
<ul class="card" id="saved" hidden></ul>
<p class="lead" id="nothing">还没有存下生词。在课文里点一个单词，再点书签，它就进了单词本。</p>
<footer>${next ? `<button class="button main" id="next" disabled>下一课：${next.title}</button>` : ''}
${button('完成', 'kldict://carvile/navi_back', next ? '' : 'main')}${button('再听一遍', 'listen.html')}
<a class="plain" href="kldict://carvile/feedback">这一课有问题？告诉我们</a></footer>`,
}

const page = (name, title, body) => `<!doctype html>
<html lang="zh"><meta charset="utf-8"><title>${title}</title><link rel="stylesheet" href="../lesson.css">
<body class="${name}">
${body}
<script src="../facts.js"></script><script src="../app.js"></script><script src="../words.js"></script><script src="../pages.js"></script>
`

const container = `<container version="1.0" xmlns="urn:oasis:names:tc:opendocument:xmlns:container">
<rootfiles><rootfile full-path="OEBPS/content.opf" media-type="application/oebps-package+xml"/></rootfiles></container>`

const contents = (title, names) => `<package version="2.0" xmlns="http://www.idpf.org/2007/opf">
<metadata xmlns:dc="http://purl.org/dc/elements/1.1/"><dc:title>${title}</dc:title></metadata>
<manifest>${each(names, name => `<item id="${name}" href="text/${name}.html" media-type="text/html"/>`)}</manifest>
<spine>${each(names, name => `<itemref idref="${name}"/>`)}</spine></package>`

/** Writes the files into `folder` and their names into `folder`.json. Answers the sound's length in seconds. */
export function writeLesson(lesson, scenes, folder) {
  const sound = 'OEBPS/audio/text.mp3'
  fs.mkdirSync(path.dirname(`${folder}/${sound}`), { recursive: true })
  const spans = record(lesson.lines, `${folder}/${sound}`)
  const seconds = Math.floor(spans.at(-1).end / 1000)

  const files = {
    'META-INF/container.xml': container,
    'OEBPS/content.opf': contents(lesson.title, Object.keys(pages)),
    'OEBPS/facts.js': `const lesson = ${JSON.stringify({ spans, gaps: lesson.gaps.length, next: lesson.next?.id })}\n`,
    'OEBPS/images/scene.svg': fs.readFileSync(`${scenes}/${lesson.scene}.svg`),
  }
  for (const name of ['lesson.css', 'app.js', 'words.js', 'pages.js']) files[`OEBPS/${name}`] = read(`page/${name}`)
  for (const name of ['speaker_2_fill', 'bookmark', 'bookmark_fill']) files[`OEBPS/images/${name}.svg`] = icon(name)
  for (const [name, write] of Object.entries(pages)) files[`OEBPS/text/${name}.html`] = page(name, lesson.title, write(lesson, seconds))
  for (const [name, content] of Object.entries(files)) {
    fs.mkdirSync(path.dirname(`${folder}/${name}`), { recursive: true })
    fs.writeFileSync(`${folder}/${name}`, content)
  }
  fs.writeFileSync(`${folder}.json`, JSON.stringify([...Object.keys(files), sound]))
  return seconds
}
