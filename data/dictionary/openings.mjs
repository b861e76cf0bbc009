// What a Chinese word opens with: the reading and the meaning that people want today. The source often begins with the
// oldest or the most literal ones.

import { standing } from './english.mjs'
import { isGeneral, isVerb } from './meanings.mjs'
import { readTable } from './sources.mjs'

/** The English dictionary read backwards: for each meaning the common words that have it, the most usual first. */
export function readBackwards(english) {
  const uses = new Map()
  for (const entry of english.values()) {
    if (standing(entry) >= 20000 || entry.lemmas.length) continue
    let place = 0
    for (const part of entry.parts.filter(isGeneral)) {
      for (const gloss of part.gloss) {
        const use = { entry, part, weight: entry.rank * ++place ** 2 }
        if (uses.has(gloss)) uses.get(gloss).push(use)
        else uses.set(gloss, [use])
      }
    }
  }
  for (const list of uses.values()) list.sort((a, b) => a.weight - b.weight)
  return uses
}

/** What no rule gets right. */
const mended = new Map(readTable('openings.tsv').map(([word, reading, meaning]) => [word, { reading, meaning }]))

export const fullOpenings = [...mended].filter(([, { reading, meaning }]) => reading && meaning)
  .map(([word, opening]) => ({ word, ...opening }))

/** The later, the less a sense says of what people mean. */
const oddities = [
  /^(lit\.|\(([^)]* )?(literary|old|archaic|classical|dialect|Tw|Cantonese|slang|vulgar|derog|Buddhism)\b)/,
  /^(\(\w+\.?\) )?(abbr\. for |(used in|see|see also|same as|(\w+ )?variant of) [^\x00-\x7f])/,
  /^(\(\w+\.?\) )?(surname|Kangxi radical) /,
  /^(\w+ )?pr\. /,
]
const oddityOf = sense => oddities.findLastIndex(oddity => oddity.test(sense)) + 1

export const isSideNote = sense => oddityOf(sense) > 1

/** The word whose meaning a sense leaves to be looked up: "see 深圳市 [Shēn zhèn Shì]". */
const referredTo = sense =>
  sense.match(/^(?:\(\w+\.?\) )?(?:see|see also|same as|abbr\. for|(?:\w+ )?variant of) ([^\x00-\x7f]+)/)?.[1]

/** The parts of a sense that are parted outside its notes. */
export const glossesIn = sense => sense.split(/; (?![^(]*\))/)

/** What a sense calls the word, without notes and articles: "to tell; to inform (sb)" are "to tell" and "to inform". */
const namesIn = sense => sense.replace(/\([^)]*\)|\.{3}/g, '').split(/[;,]/)
  .map(name => name.trim().replace(/\s+/g, ' ').replace(/^(to be|an?|the) |[?!]$/g, '').toLowerCase())

/** About the greatest weight that tells anything. */
const unheardOf = 250000

/** How rare a word is in this sense: the weight of the commonest English word that both dictionaries give for it. */
function rarityOf(word, sense, uses) {
  if (oddityOf(sense)) return unheardOf
  const names = namesIn(sense)
  const agrees = ({ entry, part }) => names.includes((isVerb(part) ? 'to ' : '') + entry.word)
  const agreed = [word, word + '的', word + '地'].flatMap(gloss => uses.get(gloss)?.find(agrees) ?? [])
  return Math.min(unheardOf, ...agreed.map(use => use.weight))
}

/** The usual senses first, then what is literary, dialect or literal, then mere notes, and surnames last. */
function sortSenses(word, senses, uses) {
  const sorted = [...senses].sort((a, b) => oddityOf(a) - oddityOf(b))
  // The source's own order stands unless the other dictionary strongly disagrees.
  const rarities = sorted.map(sense => rarityOf(word, sense, uses))
  const best = Math.min(...rarities)
  if (best * 20 < rarities[0]) sorted.unshift(...sorted.splice(rarities.indexOf(best), 1))
  sorted[0] = sorted[0].replace(/^fig\. /, '')
  return sorted
}

/** `senses` behind the meaning that the table has for the word, and without what it says. */
function mendSenses(word, senses) {
  const meaning = mended.get(word)?.meaning
  if (!meaning) return senses
  const said = new Set(namesIn(meaning))
  const rest = senses.map(sense => glossesIn(sense).filter(gloss => !namesIn(gloss).every(name => said.has(name))).join('; '))
  return [meaning, ...rest.filter(Boolean)]
}

/** Some common runs of characters are listed only as a rare word that is spelt alike: "到了" dào liǎo, "at last". */
function addReading(word, readings) {
  const { reading, meaning } = mended.get(word) ?? {}
  if (reading && meaning && !readings.some(other => other.reading.toLowerCase() === reading.toLowerCase()))
    readings.push({ ...readings[0], reading, senses: [meaning], measures: [] })
}

function sortReadings(word, readings, uses) {
  const places = new Map(readings.map(({ reading, senses }) => [reading, [
    mended.get(word)?.reading?.toLowerCase() !== reading.toLowerCase(),
    senses.every(isSideNote),
    /^[A-Z]/.test(reading),
    // A character may be read otherwise alone than within most words, but the English dictionary cannot tell.
    word.length > 1 && Math.min(...senses.map(sense => rarityOf(word, sense, uses))),
  ]]))
  return readings.sort((a, b) =>
    places.get(a.reading).map((place, i) => place - places.get(b.reading)[i]).find(difference => difference) ?? 0)
}

/** Has each of the Chinese words open with its usual reading and meaning. `uses` is the English dictionary read backwards. */
export function putUsualFirst(chinese, uses) {
  for (const [word, { readings }] of chinese) {
    addReading(word, readings)
    sortReadings(word, readings, uses)
    for (const reading of readings) reading.senses = sortSenses(word, reading.senses, uses)
    readings[0].senses = mendSenses(word, readings[0].senses)
  }
  // A word that is only another's variant or short form opens with what that means.
  for (const { readings: [reading] } of chinese.values()) {
    const other = chinese.get(referredTo(reading.senses[0]))?.readings[0]
    if (other && other !== reading && !referredTo(other.senses[0])) reading.senses = [other.senses[0], ...reading.senses]
  }
}
