// What the source lacks or gets wrong: the rows of corrections.tsv, all letters, and the numbers up to 99.

import { chinese, english, ordinal, range, shortOrdinal } from '../english/numbers.mjs'
import { parseMeanings } from './meanings.mjs'
import { readTable } from './sources.mjs'

const counted = [
  // The source knows letters as signs of computing.
  ...[...'BCDEFGHJKLMNOPQRSTUVWXYZ'].map(letter => [letter, `n. 英语字母表的第${letter.charCodeAt() - 64}个字母\\n...`]),
  ...range(21, 99).filter(n => n % 10).map(n => [english(n), `num. ${chinese(n)}`]),
  ...range(1, 99).flatMap(n => [ordinal(n), shortOrdinal(n)].map(word => [word, `num. 第${chinese(n)}\\n...`])),
]

const keyOf = word => word.toLowerCase()
const rows = new Map([...counted, ...readTable('corrections.tsv', keyOf)].map(row => [keyOf(row[0]), row]))

export const correctedWords = [...rows.values()].map(([word]) => word)

/** An abbreviation's row also holds for the word with full stops, which the source lists by itself. */
function rowOf(key) {
  const [word, ...rest] = (key.endsWith('.') && rows.get(key.replaceAll('.', ''))) || []
  const spelling = word?.length === key.length - 1 ? `${word}.` : undefined
  return rows.get(key) ?? (rest[0]?.startsWith('abbr.') ? [spelling, ...rest] : [])
}

/**
 * For a word in lower case: how it is written, its `meanings` if they replace the source's, its `opening` if that only
 * comes first, and its forms.
 */
export function correctionOf(key) {
  const [word, text = '', forms] = rowOf(key)
  const [, meanings, goesOn] = text.match(/^(.*?)((?:\\n|, )?\.\.\.)?$/)
  return goesOn ? { word, opening: parseMeanings(meanings), forms } : { word, meanings, forms }
}
