// English names of people that are also ordinary words, such as Baker and Price.

import { rows } from './chinese-words.mjs'

/** At the start of a sentence such a word is seldom the name. */
const weight = 0.001

/** Rules in the notation of the files in grammar/. Of two Chinese spellings of a name, the commoner is taken. */
export function nameRules(englishWords, chineseModel) {
  const spellings = new Map()
  for (const { simplified, senses } of rows) {
    for (const sense of senses) {
      const name = sense.match(/^([A-Z][a-z]{2,}) \((sur)?name\)/)?.[1]
      const word = englishWords.get(name?.toLowerCase())
      if (!word || word.spelling === name || !(word.isTaught || word.ownShare < 1)) continue
      if (!spellings.has(name) || chineseModel.unigram(simplified) > chineseModel.unigram(spellings.get(name))) spellings.set(name, simplified)
    }
  }
  return [...spellings].flatMap(([name, chinese]) => [
    `${chinese} *${weight} < ${name}`,
    ...[['先生', 'mr.'], ['太太', 'mrs.'], ['女士', 'ms.'], ['博士', 'dr.']].map(([after, before]) => `${chinese}${after} < ${before} ${name.toLowerCase()}`),
  ]).join('\n')
}
