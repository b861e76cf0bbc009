// The lists that the engine's language steps read: capitals, pinyin, Traditional characters.

import { rows, syllablesOf } from './chinese-words.mjs'

/** For each key, the value that was given the most weight. */
function vote(ballots) {
  const tallies = new Map()
  for (const [key, value, weight] of ballots) {
    if (!tallies.has(key)) tallies.set(key, new Map())
    tallies.get(key).set(value, (tallies.get(key).get(value) ?? 0) + weight)
  }
  return new Map([...tallies].map(([key, tally]) => [key, [...tally].reduce((a, b) => (b[1] > a[1] ? b : a))[0]]))
}

/** Each character of each word, with what `partsOf` lists for the word at that position. */
function* byCharacter(textOf, partsOf) {
  for (const row of rows) {
    const [characters, parts] = [[...textOf(row)], partsOf(row)]
    if (characters.length !== parts.length) continue
    for (const [i, character] of characters.entries()) {
      if (/\p{Script=Han}/u.test(character)) yield [character, parts[i], 1]
    }
  }
}

/** A character that also stands in Simplified words, such as the 乾 of 乾隆, is left as it is. */
export function traditionalToSimplified(model) {
  const usual = vote(byCharacter(row => row.traditional, row => [...row.simplified]))
  const simplified = new Set(rows.filter(row => row.simplified.length > 1 && model.unigram(row.simplified) > 3e-7).flatMap(row => [...row.simplified]))
  return [...usual].filter(([from, to]) => from !== to && !simplified.has(from) && (from + to).length === 2).map(pair => pair.join(''))
}

export function pinyinTable() {
  const lines = new Map()
  for (const [character, syllable] of vote(byCharacter(row => row.simplified, row => syllablesOf(row.reading)))) {
    if (/^[a-z]+$/.test(syllable) && syllable !== 'xx') lines.set(syllable, `${lines.get(syllable) ?? syllable} ${character}`)
  }
  return [...lines.values()]
}

/**
 * The language model knows lower-case words only, and the engine puts capitals back from two lists. Words that mostly
 * have a capital go that way. Other names ("Turkey", "Great Wall") keep theirs in the phrase table: `spell` says how.
 */
export function casing(entries, englishWords) {
  const isCommonWord = word => englishWords.get(word)?.isTaught && englishWords.get(word).spelling === word
  const ballots = entries.flatMap(({ spelling, frequency = 1e-4 }) =>
    [spelling, ...spelling.split(' ')].map(text => [text.toLowerCase(), text, frequency]))
  const usual = vote(ballots)
  const words = new Map([...usual].filter(([key, spelling]) => key !== spelling && key.length > 1 && !key.includes(' ') && !isCommonWord(key)))
  for (const spelling of ['I', "I'm", "I'll", "I've", "I'd", 'OK', 'iPad', 'iOS', 'eBay']) words.set(spelling.toLowerCase(), spelling)
  // "Best Friend" may be the title of something, but is mostly what it says.
  const isPlain = spelling => spelling.toLowerCase().split(' ').every(isCommonWord)
  const phrases = new Set(entries.filter(({ spelling, frequency = 1 }) =>
    frequency > (isPlain(spelling) ? 2e-5 : 3e-6) && /^[A-Z].* [A-Z]\w+$/.test(spelling) && usual.get(spelling.toLowerCase()) === spelling).map(entry => entry.spelling))

  const spellWord = word => (words.get(word.toLowerCase()) === word ? word.toLowerCase() : word)
  return {
    words: [...words.values()], phrases: [...phrases],
    spell: spelling => (phrases.has(spelling) ? spelling.toLowerCase() : spelling.split(' ').map(spellWord).join(' ')),
  }
}
