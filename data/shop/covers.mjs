// Covers of 200 × 200, banners of 320 × 141 and preview pages, as SVG.
import fs from 'node:fs'
import { escaped } from './texts.mjs'

const [serif, sans] = ['Noto Serif CJK SC', 'Noto Sans CJK SC']
const svg = (width, height, content) => `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${content}</svg>`
const rect = (x, y, w, h, paint) => `<rect x="${x}" y="${y}" width="${w}" height="${h}" ${paint}/>`
const write = (text, x, y, size, fill, { family = serif, weight = 'bold', anchor = 'middle' } = {}) =>
  `<text x="${x}" y="${y}" font-family="${family}" font-size="${size}" font-weight="${weight}" text-anchor="${anchor}" fill="${fill}">${escaped(text)}</text>`

/** How wide a text is, in units of its size. */
const measure = text => [...text].reduce((width, letter) => width + (letter > '\u2e7f' ? 1 : 0.62), 0)
const fitting = (text, width, largest) => Math.min(largest, Math.floor(width / measure(text)))

export function painter(scenesFolder) {
  const scene = (name, left, top) => {
    const drawing = fs.readFileSync(`${scenesFolder}/${name}.svg`, 'utf8').replace(/^<svg[^>]*>|<\/svg>$/g, '')
    return `<g transform="translate(${-left} ${-top})">${drawing}</g>`
  }
  const styles = {
    /** A scene above a band with the title. */
    band: ({ name, left = 60, top = 24, paper = '#F7F2E7', ink = '#3F4A55' }, title) =>
      scene(name, left, top) + rect(0, 146, 200, 54, `fill="${paper}"`) + write(title, 100, 183, fitting(title, 180, 27), ink),
    /** A scene with a slip down its side, as thread-bound books have. */
    slip: ({ name, left = 60, ink = '#3B3530' }, title) => {
      const size = Math.min(29, Math.floor(148 / title.length))
      const height = size * 1.08 * title.length + 18
      return scene(name, left, 0) + rect(138, 11, 50, height, 'fill="#F7F2E7"') + rect(141.5, 14.5, 43, height - 7, `fill="none" stroke="${ink}" stroke-width=".8"`) +
        [...title].map((letter, index) => write(letter, 163, 17 + size * (0.98 + 1.08 * index), size, ink)).join('')
    },
    /** Large letters on a plain ground. */
    letters: ({ ground, mark, framed }, title) => rect(0, 0, 200, 200, `fill="${ground}"`) +
      (framed ? rect(16, 16, 168, 168, 'fill="none" stroke="#fff" stroke-width="2"') : rect(80, 128, 40, 3, 'fill="#fff" opacity=".6"')) +
      write(mark, 100, framed ? 112 : 106, fitting(mark, framed ? 130 : 150, 66), '#fff', { family: framed ? serif : 'Inter' }) +
      write(title, 100, 162, fitting(title, 148, 23), '#fff', { family: sans, weight: 'normal' }),
  }
  return {
    cover: (look, title) => svg(200, 200, styles[look.style](look, look.title ?? title)),
    banner: ({ name, top, ink, line, x = 20, y = 48 }, title) => svg(320, 141, scene(name, 0, top) +
      write(title, x, y, 24, ink, { anchor: 'start' }) + write(line, x + 1, y + 22, 12, ink, { family: sans, weight: 'normal', anchor: 'start' })),
    /** The beginning of a chapter as the reader shows it. */
    preview: chapter => {
      const lines = [...chapter.html.replaceAll('<br/>', '</p><p>').matchAll(/<(?:p|h3)[^>]*>(.*?)<\/(?:p|h3)>/gs)].flatMap(([, text]) =>
        text.replace(/<[^>]*>/g, '').replaceAll('&amp;', '&').split(/(?<=[\s\u2e80-\uffff])(?![，。？！；：”])/).reduce((wrapped, word) =>
          measure(wrapped.at(-1) + word) > (/[\u2e80-\uffff]/.test(word) ? 16 : 19) ? [...wrapped, word] : [...wrapped.slice(0, -1), wrapped.at(-1) + word], ['']))
      return svg(243, 432, rect(0, 0, 243, 432, 'fill="#F5EEDF"') + write(chapter.title, 16, 46, fitting(chapter.title, 208, 17), '#473E34', { anchor: 'start' }) +
        lines.slice(0, 15).map((line, index) => write(line, 16, 82 + 23 * index, 13, '#473E34', { weight: 'normal', anchor: 'start' })).join(''))
    },
  }
}
