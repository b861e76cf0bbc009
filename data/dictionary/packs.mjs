// Makes the dictionaries and voices that the stand-in serves:  node packs.mjs PACKER CHINESE_WORD_COUNTS FOLDER

import { execFileSync } from 'node:child_process'
import fs from 'node:fs'
import { chineseModels, loadChinese } from './chinese.mjs'
import { englishModel, loadEnglish, pairOf, readAsset, standing } from './english.mjs'
import { putUsualFirst, readBackwards } from './openings.mjs'
import { compact, pack } from './packer.mjs'

const [packer, counts, folder] = process.argv.slice(2)
const chinese = loadChinese(counts)
const english = loadEnglish(chinese)
const backwards = readBackwards(english)
putUsualFirst(chinese, backwards)
const ranked = [...english.values()].filter(entry => entry.rank < 200000).sort((a, b) => a.rank - b.rank)
const common = ranked.filter(entry => standing(entry) < 1e6)

function file(lists, key, item) {
  if (lists.has(key)) lists.get(key).push(item)
  else lists.set(key, [item])
}

function* englishEnglish() {
  const names = { n: 'n.', v: 'v.', a: 'adj.', s: 'adj.', r: 'adv.' }
  for (const { word, definition = '' } of common) {
    const parts = new Map()
    for (const line of definition.split(/\\n(?=[nvasr]\.? )/)) {
      const [, pos, text] = line.replace(/\s*\\[rn]\s*/g, ' ').match(/^([nvasr])\.? (.+)/) ?? []
      if (pos) file(parts, names[pos], { gloss: [text.trim()] })
    }
    if (parts.size) yield [word, { word: [{ 'return-phrase': word, trs: [...parts].map(([pos, senses]) => ({ pos, senses })) }] }]
  }
}

function* englishInDetail() {
  const roots = new Map()
  for (const [root, { meaning, example = [] }] of Object.entries(JSON.parse(readAsset('wordroot.txt')))) {
    for (const word of meaning ? example : [])
      file(roots, word, { root: root.replace(/\d/g, ''), meaning, words: example.filter(other => other !== word).slice(0, 6) })
  }
  for (const entry of common.filter(entry => entry.tags || entry.stars)) {
    const { 'return-phrase': word, trs } = englishModel(entry)
    const numbered = trs.map(part => ({ ...part, senses: part.senses[0].gloss.map(gloss => ({ gloss: [gloss] })) }))
    yield [word, compact({ word: [{ 'return-phrase': word, trs: numbered }], roots: roots.get(word) })]
  }
}

function* englishPhrases() {
  const phrases = new Map()
  for (const entry of ranked.filter(entry => /^[a-z]+( [a-z']+)+$/.test(entry.word))) {
    for (const word of new Set(entry.word.split(' '))) file(phrases, word, entry)
  }
  for (const [word, entries] of phrases) yield [word, { phrs: entries.slice(0, 30).map(pairOf) }]
}

function* chinesePhrases() {
  const phrases = new Map()
  for (const { word, readings } of [...chinese.values()].slice(0, 50000)) {
    const pair = { word, trans: readings[0].senses.slice(0, 2).join('; ') }
    const pieces = [1, 2, 3].filter(size => size < word.length).flatMap(size => [word.slice(0, size), word.slice(-size)])
    for (const piece of new Set(pieces.filter(piece => chinese.has(piece)))) file(phrases, piece, pair)
  }
  for (const [word, pairs] of phrases) yield [word, { phrs: pairs.slice(0, 20) }]
}

function* synonyms() {
  const groups = new Map()
  for (const text of readAsset('resemble.txt').split(/^%.*\s+/m)) {
    const words = [...text.matchAll(/^- ([^:\n]+): *(.+)/gm)].map(([, word, trans]) => ({ word, trans: trans.trim() }))
    const group = compact({ note: text.match(/^[^-].*/)?.[0].replace(/[，,]\s*其区别是[：:]?\s*$/, ''), words })
    for (const { word } of words) file(groups, word, group)
  }
  for (const [word, synos] of groups) yield [word, { synos }]
}

function* wordForms() {
  const endings = ['er', 'or', 'ly', 'ness', 'ful', 'less', 'ment', 'able', 'ion', 'ation', 'ive', 'ity', 'al', 'ous']
  for (const { word, forms } of common) {
    const stems = word.length < 4 ? [] : [word, word.replace(/e$/, ''), word.replace(/y$/, 'i')]
    const spellings = new Set([...stems.flatMap(stem => endings.map(ending => stem + ending)), 'un' + word])
    const related = [...spellings].map(other => english.get(other)).filter(other => other && standing(other) < 30000)
    if (forms.length || related.length) yield [word, compact({ forms, related: related.map(pairOf) })]
  }
}

/** For each Chinese word, the common English ones that it is a gloss of. */
const uses = new Map([...backwards].filter(([gloss]) => chinese.has(gloss)).map(([gloss, list]) => [gloss, list.slice(0, 8)]))
const neighbours = (word, { part }) => part.gloss.filter(other => other !== word && chinese.has(other))
const chineseEntry = (word, trs) => ({ word: [{ 'return-phrase': word, phone: chineseModels(chinese.get(word))[0].phone, trs }] })

function* chineseInDetail() {
  for (const [word, list] of uses) {
    const parts = new Map()
    for (const use of list)
      file(parts, use.part.pos, compact({ gloss: [use.entry.word], note: neighbours(word, use).slice(0, 3).join('，') }))
    yield [word, chineseEntry(word, [...parts].map(([pos, senses]) => compact({ pos, senses })))]
  }
}

function* chineseChinese() {
  for (const [word, list] of uses) {
    const said = new Set()
    const senses = list.slice(0, 3).map(use => neighbours(word, use).slice(0, 3).filter(other => !said.has(other) && said.add(other)))
      .filter(gloss => gloss.length).map(gloss => ({ gloss }))
    if (senses.length) yield [word, chineseEntry(word, [{ senses }])]
  }
}

function* sounds(voice) {
  const words = common.filter(entry => /^[a-z]{4,}$/.test(entry.word)).slice(0, 30).map(entry => entry.word)
  for (const word of ['hello', 'apple', 'run', ...words]) {
    const wave = execFileSync('espeak-ng', ['-v', voice, '--stdout', word])
    yield [word, execFileSync('lame', ['--quiet', '-b', '32', '-', '-'], { input: wave }).toString('base64')]
  }
}

const dictionaries = {
  ee: englishEnglish, ec21: englishInDetail, phrs: englishPhrases, phrs_zh: chinesePhrases, syno: synonyms,
  wordform: wordForms, ce_new: chineseInDetail, hh: chineseChinese,
}
fs.mkdirSync(folder, { recursive: true })
for (const [name, entries] of Object.entries(dictionaries))
  await pack(packer, 'entries', `${folder}/${name}.kld`, [...entries()].map(([word, entry]) => [word, JSON.stringify(entry)]))
await pack(packer, 'sounds', `${folder}/voice_uk.kld`, sounds('en-gb'))
await pack(packer, 'sounds', `${folder}/voice_us.kld`, sounds('en-us'))
