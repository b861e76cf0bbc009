// node scenes.mjs FOLDER: draws the pictures of the home feed, 320 × 200, as SVG.
import { mkdirSync, writeFileSync } from 'node:fs'

// The same numbers on every run, so that the pictures never change.
let seed = 1
const random = (low = 0, high = 1) => low + (high - low) * ((seed = (seed * 48271) % 2147483647) / 2147483647)
const times = (count, draw) => Array.from({ length: count }, (_, index) => draw(index)).join('')

const rect = (x, y, w, h, fill, radius = 0, opacity = 1) =>
  `<rect x="${x}" y="${y}" width="${w}" height="${h}" rx="${radius}" fill="${fill}" opacity="${opacity}"/>`
const disc = (x, y, r, fill, opacity = 1) => `<circle cx="${x}" cy="${y}" r="${r}" fill="${fill}" opacity="${opacity}"/>`
const shape = (path, fill, opacity = 1) => `<path d="${path}z" fill="${fill}" opacity="${opacity}"/>`
const line = (path, color, width = 1.5, opacity = 1) =>
  `<path d="${path}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" opacity="${opacity}"/>`
const at = (x, y, scale, drawing) => `<g transform="translate(${x} ${y}) scale(${scale})">${drawing}</g>`

const sky = (top, bottom) =>
  `<linearGradient id="sky" x2="0" y2="1"><stop stop-color="${top}"/><stop offset=".65" stop-color="${bottom}"/></linearGradient>` +
  rect(0, 0, 320, 200, 'url(#sky)')
const sun = (x, y, r, color) => times(14, ring => disc(x, y, r * (1.1 + ring * 0.11), color, 0.035)) + disc(x, y, r, color)
const moon = (x, y) => at(x, y, 1, shape('M4-16a16 16 0 1 0 12 22a14 14 0 0 1-12-22', '#F6E7C8'))
const stars = (count, lowest) => times(count, () => disc(random(8, 312), random(14, lowest), random(0.5, 1.4), '#fff', random(0.5, 1)))
const cloud = (x, y, scale) => at(x, y, scale, shape('M-26 8a8 8 0 0 1 4-15a14 14 0 0 1 26-4a11 11 0 0 1 17 6a7 7 0 0 1 3 13', '#fff', 0.85))
const pine = (x, y, scale, fill) => at(x, y, scale, shape('M0-44l9 16h-4l10 14h-6l10 14h-17v6h-4v-6h-17l10-14h-6l10-14h-4', fill))
const birds = (x, y) => times(3, i => at(x + i * 15, y + (i % 2) * 8, 1, line('M-5 0q3-3 5 1q2-4 5-1', '#4E5A66', 1.1)))

// Land or water from a line that wanders around `y` down to the bottom.
function ridge(y, height, fill, { rough = 0.35, length = 46 } = {}) {
  const phases = [random(0, 7), random(0, 7), random(0, 7)]
  const top = x => y + height * (Math.sin(x / length + phases[0]) + rough * (Math.sin(x / 17 + phases[1]) + 0.3 * Math.sin(x / 6 + phases[2])))
  return shape(`M0 200${times(161, i => `L${i * 2} ${top(i * 2).toFixed(2)}`)}V200`, fill)
}
const waves = (y, colors) => colors.map((fill, i) => ridge(y + i * 24, 4 + i, fill, { rough: 0, length: 24 + 4 * i })).join('')

const cloth = ['#4F7262', '#C8553D', '#BD97C7', '#8FA55E', '#6FA0B5', '#E3B567', '#7D6658']
const pick = colors => colors[Math.floor(random(0, colors.length))]

function row(from, to, draw) {
  let drawing = ''
  for (let x = from; x < to; ) {
    const [piece, width] = draw(x)
    drawing += piece
    x += width
  }
  return drawing
}

const books = bottom => rect(0, bottom, 320, 7, '#9C7F62') + row(2, 320, x => {
  const [w, h] = [Math.round(random(11, 20)), Math.round(random(52, 72))]
  return [rect(x, bottom - h, w, h, pick(cloth), 1) + rect(x + 2, bottom - h + 10, w - 4, 2.5, '#fff', 0, 0.55), w + 1]
})

const houses = (lowest, highest, fill, lit) => row(-6, 320, x => {
  const [columns, top] = [Math.round(random(2, 4)), 200 - Math.round(random(lowest, highest))]
  const windows = times(columns * 9, i => lit && random() < 0.45 ? rect(x + 5 + (i % columns) * 9, top + 8 + Math.floor(i / columns) * 12, 4, 6, '#FBD98A') : '')
  return [rect(x, top, columns * 9 + 5, 200, fill) + windows, columns * 9 + 7]
})

const balloon = (outer, inner) =>
  line('M-8 30l3 12M8 30l-3 12', '#7D6658', 1) + rect(-6, 41, 12, 9, '#7D6658', 2) +
  shape('M-8 31C-20 18-28 8-28-6a28 28 0 0 1 56 0C28 8 20 18 8 31', outer) + shape('M-3 31C-16 0-16-30 0-34C16-30 16 0 3 31', inner)

const umbrella = fill => line('M0 0v42a6 6 0 0 1-12 0', '#3F4A55', 2.5) +
  shape('M-44 2a44 38 0 0 1 88 0q-11-9-22 0q-11-9-22 0q-11-9-22 0q-11-9-22 0', fill)

const scenes = {
  dawn: () => sky('#7FA3C0', '#DDDCD4') + sun(226, 74, 15, '#FFEFD5') + ridge(98, 4, '#B4C0C6') + ridge(112, 5, '#8DA3B0') +
    ridge(124, 6, '#5E8093') + ridge(166, 4, '#3A6379'),

  sea: () => sky('#D5E5EC', '#E9EFEE') + disc(236, 60, 18, '#F8E9D0') + birds(168, 44) + rect(0, 92, 320, 108, '#8FB8C9') +
    at(100, 100, 1, shape('M0-52L34-6L0 0', '#fff') + shape('M-4-42V-2L-26-5', '#F3EEE6') + shape('M-34 2h74l-14 14h-46', '#B9553D')) +
    waves(120, ['#6FA3B8', '#4E89A3', '#346F8A']),

  train: () => sky('#263450', '#4A5A78') + stars(22, 90) + moon(68, 50) + ridge(118, 5, '#39486A') + rect(0, 148, 320, 52, '#1F293C') +
    shape('M40 148v-8q2-20 18-20H320v28', '#C9CED9') + rect(40, 139, 280, 9, '#B9553D') +
    times(3, car => rect(152 + car * 96, 120, 2, 28, '#7C8496') + times(3, i => rect(68 + car * 96 + i * 26, 125, 17, 9, '#FBD98A', 2))),

  lamps: () => rect(0, 0, 320, 200, '#6B4E45') + [[68, 62], [160, 48], [252, 70]].map(([x, y]) =>
    disc(x, y + 6, 34, '#FBD98A', 0.2) + line(`M${x} 0V${y - 20}`, '#3B2B27', 2) + disc(x, y + 3, 7, '#FBD98A') +
    shape(`M${x - 20} ${y}a20 22 0 0 1 40 0`, '#EAE0D5')).join('') + rect(0, 156, 320, 44, '#4A352F') + rect(0, 152, 320, 6, '#C79A6B') +
    [92, 206].map(x => at(x, 152, 1, shape('M-13-20h26v8a13 12 0 0 1-26 0', '#F3EEE6') + line('M13-17q11 3-2 10', '#F3EEE6', 2.5))).join(''),

  shelf: () => rect(0, 0, 320, 200, '#EAE4D4') + books(94) + books(184),

  forest: () => sky('#CFE3DC', '#F1EFDD') + sun(84, 62, 13, '#FFF8E0') + [['#A9C6B4', 112, 0.8], ['#74A08A', 146, 1.15], ['#3F6E5C', 190, 1.6]]
    .map(([fill, y, scale]) => ridge(y, 3, fill) + times(Math.round(14 / scale), i => pine((i + random()) * 24 * scale, y + 3, scale * random(0.75, 1.1), fill))).join(''),

  balloons: () => sky('#8CBFE0', '#F6E6D2') + cloud(52, 52, 1) + cloud(276, 104, 0.8) + at(186, 68, 1.15, balloon('#C8553D', '#F8E9D0')) +
    at(96, 104, 0.55, balloon('#E3B567', '#FFF6E4')) + at(268, 46, 0.35, balloon('#BD97C7', '#F8E9D0')) +
    ridge(160, 7, '#B4C48A', { rough: 0 }) + ridge(180, 6, '#8FA55E', { rough: 0 }),

  lighthouse: () => sky('#44507A', '#E3A98C') + stars(10, 50) + shape('M232 54L0 20V84', '#FFEFC4', 0.3) + rect(0, 128, 320, 72, '#50688A') +
    shape('M160 200l22-56l30-14h50l58 16v54', '#2E384E') + shape('M219 132l6-70h14l6 70', '#F3EEE6') +
    shape('M222.6 90l1.2-14h16.4l1.2 14', '#B9553D') + shape('M220.2 118l1.2-14h21.2l1.2 14', '#B9553D') +
    rect(226, 48, 12, 12, '#FBD98A') + rect(221, 60, 22, 3, '#2E384E') + shape('M222 48l10-9l10 9', '#2E384E') + waves(166, ['#41597B', '#34496A']),

  desert: () => sky('#E9A97E', '#FBE6C2') + sun(112, 84, 20, '#FFF6E0') + ridge(116, 9, '#E8B781', { rough: 0, length: 60 }) +
    ridge(144, 12, '#D4955F', { rough: 0, length: 52 }) + line('M246 176v-66M246 150h-13v-20M246 140h13v-18', '#5F7A55', 9) +
    ridge(178, 7, '#B5714A', { rough: 0, length: 70 }),

  city: () => sky('#5B6491', '#EDB59A') + sun(246, 92, 14, '#FFE9C8') + houses(70, 130, '#8A82A3', false) + houses(44, 104, '#3A4062', true),

  tea: () => rect(0, 0, 320, 200, '#DDE6D5') + rect(0, 152, 320, 48, '#C9A67E') + line('M92 112q-30-4-22 18t24 10', '#4F7262', 6) +
    shape('M168 126q16-4 22-28l10 2q-2 40-34 46', '#4F7262') + shape('M104 156q-22-14-16-38t42-26t42 26t-16 38', '#4F7262') +
    rect(112, 88, 36, 6, '#3D5A4D', 3) + disc(130, 84, 5, '#3D5A4D') + shape('M216 134h38q0 22-13 22h-12q-13 0-13-22', '#FAF7F0') +
    line('M229 124q-7-9 0-18t0-18M242 124q-7-9 0-18t0-14', '#fff', 2.5, 0.9),

  rain: () => sky('#8FA3B3', '#C3CFD6') + times(70, () => line(`M${random(0, 330)} ${random(0, 170)}l-4 12`, '#fff', 1, 0.5)) +
    rect(0, 172, 320, 28, '#7C909F') + at(70, 116, 0.8, umbrella('#5E8093')) + at(256, 110, 0.85, umbrella('#B9553D')) + at(162, 92, 1.3, umbrella('#F2C14E')),

  snow: () => sky('#7F9BBD', '#DCE5EE') + ridge(112, 12, '#C3D2E2') + ridge(146, 4, '#F4F7FA', { rough: 0 }) +
    pine(52, 156, 1.5, '#47675F') + pine(88, 152, 1, '#5D7D74') + pine(282, 158, 1.3, '#47675F') + rect(212, 96, 8, 22, '#6B4E45') +
    rect(170, 124, 58, 34, '#B9553D') + shape('M162 127l37-28l37 28', '#fff') + rect(180, 134, 13, 12, '#FBD98A') + rect(205, 135, 12, 23, '#6B4E45') +
    times(60, () => disc(random(0, 320), random(0, 170), random(0.7, 1.8), '#fff', 0.85)),

  camp: () => sky('#1D2942', '#3E5570') + stars(60, 110) + moon(252, 48) + ridge(122, 12, '#2C3E57') + ridge(158, 2, '#1B2838') +
    pine(36, 164, 1.7, '#1B2838') + pine(72, 162, 1.1, '#1B2838') + pine(288, 164, 1.4, '#1B2838') +
    disc(164, 150, 46, '#FBD98A', 0.08) + shape('M122 166l42-54l42 54', '#E8A95B') + shape('M150 166l14-36l14 36', '#FFE9B8'),

  field: () => sky('#8FC1E3', '#E8F1EE') + cloud(250, 46, 1.1) + cloud(150, 70, 0.6) + ridge(126, 5, '#B4C48A', { rough: 0 }) +
    shape('M70 140l6-58h14l6 58', '#F3EEE6') + shape('M74 83l9-11l9 11', '#B9553D') +
    times(4, i => `<g transform="translate(83 82) rotate(${25 + i * 90})">${rect(0, -1, 44, 2, '#6B4E45')}${rect(12, 1, 32, 8, '#fff', 0, 0.9)}</g>`) +
    ridge(142, 4, '#E9C868', { rough: 0 }) + ridge(172, 5, '#D9AC45', { rough: 0 }),
}

// The stand-in's ads: a part of a scene with a few words beside it.
const words = (x, y, size, fill, text, serif = false) =>
  `<text x="${x}" y="${y}" font-size="${size}" fill="${fill}" font-family="Noto ${serif ? 'Serif' : 'Sans'} CJK SC" ` +
  `font-weight="${serif ? 'bold' : 'normal'}">${text}</text>`
const banner = (scene, ground, ink, title, line) => () => at(0, 0, 0.25, scene()) + rect(80, 0, 240, 50, ground) +
  words(92, 22, 15, ink, title, true) + words(92, 39, 11, '#757370', line)
const banners = {
  'ad-stories': banner(scenes.lighthouse, '#F5EEDF', '#473E34', '今晚，读一个英文故事', '云图书 · 篇幅不长，睡前正好'),
  'ad-reading': banner(scenes.field, '#E8F1EE', '#35443A', '生词一点就查', '云图书 · 读原著不必翻词典'),
}
const posters = {
  'ad-boot': () => at(-160, 0, 1.6, scenes.lighthouse()) + rect(0, 320, 320, 152, '#F5EEDF') +
    words(24, 372, 24, '#473E34', '今晚，读一个英文故事', true) + words(24, 402, 14, '#757370', '篇幅不长，生词一点就查') +
    words(24, 444, 14, '#1B7AC4', '去云图书看看 ›'),
}

const folder = process.argv[2]
mkdirSync(folder, { recursive: true })
for (const [drawings, height] of [[scenes, 200], [banners, 50], [posters, 472]]) {
  for (const [name, draw] of Object.entries(drawings)) {
    seed = [...name].reduce((sum, letter) => sum * 7 + letter.charCodeAt(0), 0) % 2147483647
    writeFileSync(`${folder}/${name}.svg`, `<svg xmlns="http://www.w3.org/2000/svg" width="320" height="${height}" viewBox="0 0 320 ${height}">${draw()}</svg>`)
  }
}
