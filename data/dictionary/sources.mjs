// What the English recipes read beside the big dictionary. WORD_LISTS names files of words, parted by colons.

import fs from 'node:fs'

const linesOf = path => fs.readFileSync(path, 'utf8').split('\n').filter(line => line && line[0] !== '#')

/** The rows of one of this folder's tables, each a list of fields. Words with one key are one word, which has one row. */
export function readTable(name, keyOf = word => word) {
  const rows = linesOf(new URL(name, import.meta.url)).map(line => line.split('\t'))
  const keys = new Set()
  for (const key of rows.map(([word]) => keyOf(word))) {
    if (keys.has(key)) throw new Error(`${name} has two rows for "${key}"`)
    keys.add(key)
  }
  return rows
}

const withoutAccents = word => word.normalize('NFD').replace(/[\u0300-\u036f]/g, '')

const listed = new Map()
const list = word => listed.set(word.toLowerCase(), [...listed.get(word.toLowerCase()) ?? [], word])
const words = new Set(process.env.WORD_LISTS.split(':').flatMap(linesOf))
words.forEach(list)
// The dictionary writes "cafés" as "cafes".
for (const word of new Set([...words].map(withoutAccents))) if (!listed.has(word.toLowerCase())) list(word)

/** The ways in which a word is rightly written, which differ in their capitals; none for a word on no list. */
export const spellingsOf = word => listed.get(word.toLowerCase()) ?? []
