// How each English word is spoken: which of its transcriptions is right, and what an ending makes of one.

import { execFileSync } from 'node:child_process'
import { countSyllables, endingOf, inflect } from './notation.mjs'
import { american, british, compare, fromVoice, isSpoken } from './phonetics.mjs'
import { readTable } from './sources.mjs'

const byWord = name => new Map(readTable(name).map(([word, ...fields]) => [word, fields]))
const settled = byWord('spoken.tsv')
const readings = byWord('readings.tsv')

/** Also of a name ("googled"), and the plural of an abbreviation ("SUVs"), unless the source knows better ("epos"). */
function formEnding({ word, phonetic }, lemma) {
  const ending = endingOf(word, lemma.word)
  if (ending || phonetic || /^[A-Z]+$/.test(word)) return ending
  const ofName = endingOf(word.toLowerCase(), lemma.word.toLowerCase())
  return ofName === 's' || !/^[A-Z]+$/.test(lemma.word) ? ofName : undefined
}

const isForm = entry => entry.lemmas.some(({ lemma }) => formEnding(entry, lemma))

const noPhonetics = { text: '', doubt: Infinity }

/** To the source "sleeping bag" is [ˈsliːpɪŋ]. */
function isWhole(text, phrase) {
  const words = phrase.split(' ')
  const syllables = words.map(word => word.replace(/(?<!l)e$/, '').match(/[aeiouy]+/g)?.length ?? 1)
  return words.length === 1 || text.includes(' ') || countSyllables(text) >= syllables.reduce((a, b) => a + b)
}

/** The source's transcription that is nearest to how Americans say the word, or failing that to how it is spelt. */
function ownPhonetics(entry) {
  if (!entry.phonetic) return noPhonetics
  const word = entry.word.toLowerCase()
  const written = word.match(/[aeiouy]+(?!$)|[aiouy]+$|(?<=l)e$/g)?.length ?? 0
  const misfit = ({ text, doubt }) => (doubt < 1 ? doubt : 1 + Math.abs(countSyllables(text) - written))
  const variants = british(entry.phonetic, word).filter(text => isWhole(text, word)).map(text => compare(word, text))
  return variants.length > 1 ? variants.reduce((a, b) => misfit(b) < misfit(a) ? b : a) : variants[0] ?? noPhonetics
}

const heard = new Map()

/** Americans have the word, and disagree. */
const isFar = ({ doubt }) => doubt >= 1 && doubt < Infinity

/** The source is no help: it has no transcription, or one that is far off. */
function isDoubtful(entry) {
  const own = ownPhonetics(entry)
  return !own.text || isFar(own)
}

/** No initials or Roman number, which the voice would spell out. */
const speakable = /^(?![ivx]+$|[^aeiouy]+$)[a-z][a-z'-]{2,}$/i

/** Asks a British voice about the words of which the source is no help: one process for all. */
export function listen(entries) {
  const words = entries.filter(entry => speakable.test(entry.word) && !isForm(entry) && isDoubtful(entry)).map(({ word }) => word)
  const text = execFileSync('espeak-ng', ['-q', '--ipa', '-v', 'en-gb-x-rp'], { input: words.join('\n'), encoding: 'utf8', maxBuffer: 1 << 26 })
  const lines = text.split('\n')
  if (lines.length !== words.length + 1) throw new Error('espeak-ng did not speak word for word')
  words.forEach((word, i) => heard.set(word, compare(word.toLowerCase(), fromVoice(lines[i], word.toLowerCase()))))
}

const ofLemmas = new Map()

function phoneticsOfLemma(lemma) {
  if (!ofLemmas.has(lemma)) ofLemmas.set(lemma, phoneticsOf(lemma))
  return ofLemmas.get(lemma)
}

/** A regular form is spoken as its base word and its ending ask. Of several such words Americans tell which is meant. */
function phoneticsOfForm(entry) {
  const { word, lemmas } = entry
  const forms = []
  for (const { lemma } of lemmas) {
    const ending = formEnding(entry, lemma)
    let { ukphone, usphone, isDoubtful } = ending ? phoneticsOfLemma(lemma) : {}
    if (!ukphone) continue
    const [ofOthers, ofVerb, usOthers, usVerb] = readings.get(lemma.word) ?? []
    const isOneReading = ofVerb && ending !== 's'
    if (isOneReading) {
      ukphone = /ed|ing/.test(ending) ? ofVerb : ofOthers
      usphone = (/ed|ing/.test(ending) ? usVerb : usOthers) ?? american(lemma.word, ukphone)
    }
    const text = inflect(ukphone, ending, lemma.word)
    forms.push({
      ukphone: text,
      usphone: usphone ? inflect(usphone, ending, lemma.word, true) : american(word.toLowerCase(), text),
      isSure: isOneReading || isDoubtful || !isFar(compare(word.toLowerCase(), text)),
      isDoubtful,
    })
  }
  return forms.find(form => form.isSure) ?? forms[0]
}

const inPairs = text => Object.fromEntries(text.match(/\S+ \S+/g).map(pair => pair.split(' ')))

const letters = inPairs('a eɪ b biː c siː d diː e iː f ef g dʒiː h eɪtʃ i aɪ j dʒeɪ k keɪ l el m em n en o əʊ p piː ' +
  'q kjuː r ɑː s es t tiː u juː v viː w dʌbljuː x eks y waɪ z zed')

/** "ˌdiː en ˈeɪ" for DNA, if that is how it is said. D.N.A. always is, as are two letters that are short for something. */
function phoneticsOfLetters({ word, phonetic }, pos) {
  const hasStops = /^([a-z]\.){2,3}$/i.test(word)
  if (!hasStops && !/^[A-Z]{2,4}$/.test(word)) return undefined
  const names = [...word.toLowerCase().replaceAll('.', '')].map(letter => letters[letter])
  const ukphone = `ˌ${names.slice(0, -1).join(' ')} ˈ${names.at(-1)}`
  const { doubt } = compare(word.toLowerCase(), ukphone)
  const isSpelt = hasStops || isPairOfLetters(word, pos) || doubt < 1 || (doubt === Infinity && !phonetic && word.length < 4)
  return isSpelt ? { ukphone, usphone: ukphone.replace(/əʊ/g, 'oʊ').replace(/ɑː/g, 'ɑːr').replace(/zed/g, 'ziː') } : undefined
}

const isPairOfLetters = (word, pos) => pos === 'abbr.' && word.length === 2

const numbers = inPairs('twenty twenti thirty θɜːrti forty fɔːrti fifty fɪfti sixty sɪksti seventy sevnti eighty eɪti ninety naɪnti ' +
  'one wʌn two tuː three θriː four fɔːr five faɪv six sɪks seven sevn eight eɪt nine naɪn first fɜːrst second sekənd third θɜːrd ' +
  'fourth fɔːrθ fifth fɪfθ sixth sɪksθ seventh sevnθ eighth eɪtθ ninth naɪnθ')

/** "ˌtwentiˈwʌn" for "twenty-one". */
function phoneticsOfNumber({ word }) {
  const [tens, ones] = /^[a-z]+ty-[a-z]+$/.test(word) ? word.split('-').map(part => numbers[part]) : []
  if (!tens || !ones) return undefined
  const usphone = `ˌ${tens}ˈ${ones}`
  return { ukphone: usphone.replace(/(?<=ː)r/g, ''), usphone }
}

/** The source gives some forms their base word's transcription: the ending is added that they are written with. */
function withEnding(text, word) {
  const [, ending] = word.match(/(ing|ed|s)$/) ?? []
  const isSaid = { ing: /ŋ$/, ed: /[td]$/, s: /[szaeiou]$/ }[ending]?.test(text) ?? true
  return isSaid ? text : inflect(text, ending, word.slice(0, -ending.length))
}

/** `isDoubtful` tells that the British and Americans say different words, so that the forms will differ, too. */
function decide(entry, pos) {
  const word = entry.word.toLowerCase()
  const [ukphone, usphone, onlyFor] = settled.get(entry.word) ?? settled.get(entry.word.replace(/\.$/, '')) ?? []
  if (ukphone && (!onlyFor || onlyFor === pos))
    return { ukphone, usphone: usphone || american(word, ukphone), isDoubtful: isFar(compare(word, ukphone)) }
  if (entry.usphone !== undefined) return { ukphone: entry.phonetic, usphone: entry.usphone }
  const form = phoneticsOfForm(entry)
  const composed = phoneticsOfNumber(entry) ?? (isPairOfLetters(entry.word, pos) && phoneticsOfLetters(entry, pos))
  if (composed || form?.isSure) return composed || form
  const own = ownPhonetics(entry)
  const other = own.doubt >= 1 && (phoneticsOfLetters(entry, pos) ?? form)
  if (other) return other
  const voice = own.doubt >= 1 ? heard.get(entry.word) : undefined
  // The voice reads "adv" as it is written, which is right where Americans agree: "etc".
  const isVoiceRight = voice && (voice.doubt < 1 || (!own.text && pos !== 'abbr.'))
  const { text, doubt } = isVoiceRight ? voice : own
  const said = text && entry.lemmas.length ? withEnding(text, word) : text
  return { ukphone: said, usphone: american(word, said), isDoubtful: isFar({ doubt }) }
}

/** How the word is spoken that an entry opens with; `pos` is the part of speech that its meanings begin with. */
export function phoneticsOf(entry, pos = entry.parts[0]?.pos) {
  const isBarePhrase = !entry.phonetic && !entry.lemmas.length && entry.word.includes(' ') && !settled.has(entry.word)
  return isBarePhrase ? { ukphone: '', usphone: '' } : decide(entry, pos)
}
