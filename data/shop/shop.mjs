// node shop.mjs SCENES POEMS DRAWINGS SERVED
//
// Writes the stand-in's catalogue and the chapters of its books and its lessons into SERVED, and their pictures as SVG into DRAWINGS.
import fs from 'node:fs'
import { items, lists } from './catalogue.mjs'
import { painter } from './covers.mjs'
import { writeLesson } from './lessons/package.mjs'
import { escaped } from './texts.mjs'

const [scenes, poems, drawings, served] = process.argv.slice(2)
const paint = painter(scenes)
for (const folder of [drawings, served]) fs.rmSync(folder, { recursive: true, force: true })
for (const folder of [drawings, `${served}/books`]) fs.mkdirSync(folder, { recursive: true })

function draw(name, svg) {
  fs.writeFileSync(`${drawings}/${name}.svg`, svg)
  return name
}

function length(chapters) {
  const count = chapters.map(chapter => chapter.html.replace(/<[^>]*>/g, ' ')).join(' ').match(/[A-Za-z']+|\p{Script=Han}/gu).length
  return count < 10000 ? `${count}` : `${(count / 10000).toFixed(1)} 万`
}

function stock({ look, chapters, lesson, parts = [], facts = [], ...item }) {
  if (lesson) {
    const seconds = writeLesson(lesson, scenes, `${served}/lessons/${item.id}`)
    Object.assign(item, { isLesson: true, sizeName: '时长', sizeContent: `${seconds} 秒` })
  }
  if (chapters) {
    fs.writeFileSync(`${served}/books/${item.id}.json`, JSON.stringify(chapters))
    Object.assign(item, { sizeName: '章节数', sizeContent: `${chapters.length}` })
    facts = [...facts, `字数：${length(chapters)}`]
  }
  if (look) {
    const contents = (chapters ?? parts).slice(0, 5).map(entry => escaped(entry.title)).join(' / ')
    Object.assign(item, {
      cover: draw(`cover-${item.id}`, paint.cover(look, item.title)),
      previews: chapters?.slice(0, item.reason ? 3 : 0).map((chapter, index) => draw(`page-${item.id}-${index}`, paint.preview(chapter))),
      description: `<p>${escaped(item.summary)}</p>${contents && `<p><b>目录</b>　${contents}${(chapters ?? parts).length > 5 ? ' ……' : ''}</p>`}`,
      rating: 3.9 + (item.id * 7 % 11) / 10,
      ratings: 12 + item.id * 131 % 420,
    })
  }
  return { ...item, facts, hasText: Boolean(chapters), parts: parts.map(stock) }
}

fs.writeFileSync(`${served}/catalogue.json`, JSON.stringify({
  lists: lists.map(({ look, ...list }) => ({ ...list, picture: look && draw(`banner-${list.id}`, paint.banner(look, list.name)) })),
  items: items(poems).map(stock),
}))
