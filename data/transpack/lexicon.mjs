// Joins the two dictionaries into one list of senses, each with its probability in either direction.
//
// A dictionary lists meanings but does not count them. Three things stand in for counts: a meaning's place in its
// entry, whether both dictionaries give it, and how frequent the two words are.

import { segment } from './chinese-ngrams.mjs'
import { rows, syllablesOf } from './chinese-words.mjs'
import { inflectsAs } from './missing-forms.mjs'

const functionWords = new Set(('a an the to of in on at for with by from as and or but not no is are was were be been am do ' +
  'does did have has had i you he she it we they me him her us them my your his its our their this that there what who ' +
  'how when where why will would can could so if one all some very').split(' '))
const amounts = new Set(('two three four five six seven eight nine ten twenty hundred thousand million many much few ' +
  'years days hours minutes century').split(' '))

function groupBy(items, keyOf) {
  const groups = new Map()
  for (const item of items) {
    const key = keyOf(item)
    const group = groups.get(key)
    if (group) group.push(item)
    else groups.set(key, [item])
  }
  return groups
}

const sum = (items, valueOf) => items.reduce((total, item) => total + valueOf(item), 0)

/** For a meaning that came without a part of speech. */
function guessPartOfSpeech(english, englishWords, mayBeVerb) {
  const parts = english.split(' ')
  if (parts.length > 1 && functionWords.has(parts[0])) return 'other'
  if (parts.length > 1 && mayBeVerb && englishWords.get(parts[0])?.shares.verb > 0.6) return 'verb'
  if (parts.length > 1 && parts.some(part => functionWords.has(part))) return 'other'
  const shares = Object.entries(englishWords.get(parts.at(-1))?.shares ?? {}).filter(([pos]) => pos !== 'verb' || parts.length === 1)
  return shares.sort((a, b) => b[1] * (b[0] === 'verb' ? 0.01 : 1) - a[1] * (a[0] === 'verb' ? 0.01 : 1))[0]?.[0] ?? 'noun'
}

/**
 * 著名图象处理软件 for "photoshop" and 安全性帐户管理器 for "sam" explain a word or spell out an acronym. The word is
 * better left as it is, and a form better translated like its base.
 */
function isExplanation({ chinese, isSpecial }, word, chineseWords, chineseModel) {
  if (chineseWords.has(chinese) || chineseModel.has(chinese) || word.spelling.includes(' ')) return false
  if (word.isTaught && word.ownShare === 1) return chinese.length >= 5 && word.meanings.some(meaning => meaning.chinese.length < 5)
  return chinese.length >= 5 || (isSpecial && !word.written)
}

function collectSenses(chineseWords, englishWords, chineseModel) {
  const senses = new Map()
  const senseOf = (chinese, spelling, pos) => {
    const english = spelling.toLowerCase()
    const key = `${chinese} ${english} ${pos}`
    if (!senses.has(key)) senses.set(key,
      { chinese, english, spelling, pos, fromChinese: 0, fromEnglish: 0, evidence: 0, chineseScale: 1, englishScale: 1 })
    return senses.get(key)
  }
  const find = (chinese, english, parts) => parts.map(pos => senses.get(`${chinese} ${english} ${pos}`)).find(Boolean)

  for (const [chinese, { glosses }] of chineseWords) {
    for (const { english, pos, weight, isRude } of glosses) {
      const lower = english.toLowerCase()
      const agreed = englishWords.get(lower)?.meanings.find(meaning => meaning.chinese === chinese && meaning.pos !== 'verb')
      const sense = senseOf(chinese, english, pos ?? agreed?.pos ?? guessPartOfSpeech(lower, englishWords, false))
      sense.fromChinese = Math.max(sense.fromChinese, weight)
      sense.isRude ||= isRude
    }
  }
  for (const [english, word] of englishWords) {
    // A letter stands for too many things to be the word for any.
    if (english.length === 1) continue
    for (const meaning of word.ownShare > 0 ? word.meanings : []) {
      const { chinese, pos, weight } = meaning
      if (isExplanation(meaning, word, chineseWords, chineseModel)) continue
      if (weight < 0.25 && !chineseWords.has(chinese) && chinese !== word.meanings[0].chinese) continue
      const known = find(chinese, english, pos === 'verb' ? [pos] : ['name', pos ?? 'verb', 'noun', 'adj', 'adv', 'other'])
      // One dictionary has "obama", the other "Barack Obama".
      const spelling = chineseWords.get(chinese)?.glosses.flatMap(gloss => gloss.english.split(' '))
        .find(part => !word.isTaught && part.toLowerCase() === english) ?? word.spelling
      const isName = /^[A-Z]/.test(spelling) && (pos ?? 'noun') === 'noun'
      const sense = known ?? senseOf(chinese, isName ? spelling : english, isName ? 'name' : pos ?? guessPartOfSpeech(english, englishWords, true))
      sense.fromEnglish = Math.max(sense.fromEnglish, weight)
    }
  }
  return [...senses.values()]
}

/**
 * Scales the senses until those of each word add up to about its frequency. So a frequent word draws the senses that
 * no other word explains, and a rare one cannot be the usual translation of a frequent one.
 */
function fitToFrequencies(sides) {
  for (let round = 0; round < 4; ++round) {
    for (const { groups, frequency, scale, otherScale } of sides) {
      for (const [word, senses] of groups) {
        const factor = (frequency.get(word) / sum(senses, sense => sense.evidence * sense[otherScale])) ** 0.6
        for (const sense of senses) sense[scale] = factor
      }
    }
  }
}

/** The likeliest senses of each source word, the most frequent words first. */
function entriesOf(groups, frequency, weightOf, shareOf = () => 1) {
  const entries = []
  for (const [word, senses] of groups) {
    const weighted = senses.map(sense => ({ sense, weight: weightOf(sense) })).sort((a, b) => b.weight - a.weight)
    const total = sum(weighted, item => item.weight)
    for (const { sense, weight } of weighted.slice(0, frequency.get(word) > 3e-6 ? 5 : 2)) {
      if (weight < 0.1 * weighted[0].weight) break
      const { chinese, english, spelling, pos } = sense
      entries.push({
        chinese, english, spelling, pos, isFromDictionary: true,
        probability: shareOf(word) * weight / Math.sqrt(total * weighted[0].weight), frequency: frequency.get(word) * weight / total,
      })
    }
  }
  return entries.sort((a, b) => b.frequency - a.frequency)
}

/** Whether an English word or phrase should be translated as a whole by the dictionaries' word for it. */
function sourceFilter(englishWords, english, chineseFrequency) {
  // "Li" and "Ming" are more likely somebody's name than words, and a name is best left as it is.
  const syllables = new Set(rows.flatMap(row => syllablesOf(row.reading)))
  return ([text, senses]) => {
    const word = englishWords.get(text)
    const parts = text.split(' ')
    if (word?.ownShare < 0.05 || text.includes("'") || text.length === 1) return false
    if (parts.length === 1) return word?.isTaught || (!syllables.has(text) && text.length > 2)
    if (parts.length > 4 || parts.every(part => functionWords.has(part)) || parts.some(part => amounts.has(part))) return false
    // Everyday words side by side ("come to", "eat meat") seldom mean the rare word that a dictionary has for them.
    const isEveryday = parts.every(part => english.unigram(part) > 2e-5)
    if (parts.at(-1) === 'to' || (isEveryday && senses.every(sense => chineseFrequency.get(sense.chinese) < 5e-7))) return false
    if (senses.some(sense => sense.fromChinese && sense.fromEnglish) || word?.isTaught) return true
    if (parts.some(part => functionWords.has(part))) return senses.some(sense => sense.pos === 'name') && !functionWords.has(parts[0])
    // What only one dictionary has is mostly a description ("good idea" for 良策), unless its words belong together.
    return senses.some(sense => sense.pos === 'name') ||
      english.probability(parts) > 100 * parts.reduce((product, part) => product * english.unigram(part), 1)
  }
}

/**
 * `{ c2e, e2c }`: lists of `{ chinese, english, spelling, pos, probability }`; and `bestMeanings`: the best sense of
 * each English word for each of its parts of speech, however rare, the most frequent words first.
 */
export function makeLexicon(chineseWords, englishWords, models) {
  const senses = collectSenses(chineseWords, englishWords, models.chinese)
  for (const sense of senses)
    sense.evidence = sense.fromChinese + sense.fromEnglish + 6 * Math.sqrt(sense.fromChinese * sense.fromEnglish)
  const byChinese = groupBy(senses, sense => sense.chinese)
  const byEnglish = groupBy(senses, sense => sense.english)
  const frequencies = (groups, of) => new Map([...groups.keys()].map(word => [word, Math.max(of(word), 1e-8)]))
  const chineseFrequency = frequencies(byChinese, word => segment(word, models.chinese).probability)
  const englishFrequency = frequencies(byEnglish, word => englishWords.get(word)?.frequency ?? models.english.probability(word.split(' ')))
  fitToFrequencies([
    { groups: byChinese, frequency: chineseFrequency, scale: 'chineseScale', otherScale: 'englishScale' },
    { groups: byEnglish, frequency: englishFrequency, scale: 'englishScale', otherScale: 'chineseScale' },
  ])

  const share = ({ english, pos }) => 0.02 + (pos === 'name' ? 0.5 : englishWords.get(english)?.shares[pos] ?? 0.1)
  // A lone character is mostly a part of longer words, whose frequency it seems to have.
  const standsAlone = sense => (sense.chinese.length === 1 && !sense.fromEnglish ? 0.25 : 1)
  // Many Chinese meanings of English words are explanations; they are no words to look for in a sentence.
  const chineseSources = [...byChinese].filter(([word]) => chineseWords.has(word))
  // A slur may be glossed with a neutral word, but is no translation of it.
  const intoChinese = sense => (sense.evidence - 0.7 * sense.fromChinese) * sense.chineseScale * share(sense) * standsAlone(sense) *
    (sense.isRude && !sense.fromEnglish ? 1e-3 : 1)
  return {
    bestMeanings: [...byEnglish].filter(([word]) => englishWords.has(word))
      .sort(([a], [b]) => englishFrequency.get(b) - englishFrequency.get(a))
      .flatMap(([, senses]) => [...groupBy([...senses].sort((a, b) => intoChinese(b) - intoChinese(a)), inflectsAs).values()])
      .map(senses => senses[0]),
    c2e: entriesOf(chineseSources, chineseFrequency,
      sense => (sense.evidence - 0.9 * sense.fromEnglish) * sense.englishScale * Math.sqrt(share(sense))),
    e2c: entriesOf([...byEnglish].filter(sourceFilter(englishWords, models.english, chineseFrequency)), englishFrequency,
      intoChinese, word => englishWords.get(word)?.ownShare ?? 1),
  }
}
