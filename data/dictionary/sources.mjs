// What the English recipes read beside the big dictionary. WORD_LISTS names files of words, parted by colons.

import fs from 'node:fs'

const linesOf = path => fs.readFileSync(path, 'utf8').split('\n').filter(line => line && line[0] !== '#')

/** The rows of one of this folder's tables, each a list of fields. `keyOf` tells which words may stand there only once. */
export function readTable(name, keyOf = word => word) {
  const rows = linesOf(new URL(name, import.meta.url)).map(line => line.split('\t'))
  const keys = new Set()
  for (const [word] of rows) {
    if (keys.has(keyOf(word))) throw new Error(`${name} has two rows for "${word}"`)
    keys.add(keyOf(word))
  }
  return rows
}

const listed = new Map()
for (const word of new Set(process.env.WORD_LISTS.split(':').flatMap(linesOf)))
  listed.set(word.toLowerCase(), [...listed.get(word.toLowerCase()) ?? [], word])

/** The ways in which a word is rightly written, which differ in their capitals; none for a word on no list. */
export const spellingsOf = word => listed.get(word.toLowerCase()) ?? []
