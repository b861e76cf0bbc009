// British and American phonetics in one alphabet: the IPA as learners' dictionaries write it today.

import { dictionary } from 'cmu-pronouncing-dictionary'

const lookAlikes = {
  'ә': 'ə', 'є': 'e', 'ε': 'e', 'ɛ': 'e', ':': 'ː', "'": 'ˈ', 'ˊ': 'ˈ', '´': 'ˈ', 'ʹ': 'ˈ', '’': 'ˈ', ',': 'ˌ', '.': 'ˌ',
  'g': 'ɡ', '^': 'ɡ', 'ɵ': 'θ', 'ɹ': 'r', 'ɚ': 'ər', 'ɝ': 'ɜːr', '@': 'ə', '（': '(', '）': ')',
}

/** The older notation tells short vowels from long ones by the length mark alone. */
function modernVowels(signs) {
  return signs
    .replace(/[ɔɒ]i/g, 'ɔɪ').replace(/[əo]u/g, 'əʊ').replace(/([ea])i/g, '$1ɪ').replace(/au/g, 'aʊ')
    .replace(/i(?!ː|$| )/g, 'ɪ').replace(/u(?!ː)/g, 'ʊ')
}

/** A comma marks a second stress, unless what follows is a shortened variant or a whole word with a stress of its own. */
const variantBreak = /[;；，]|,[\s-]|(?<=.),(?=.*-$)|(?<='[^ ]*),(?=[^ ]*')|(?<=^[^'ˈˊ]+),(?=[^'ˈˊ]+$)/

/** The first of the source's variants; empty when it holds signs that cannot be mended. */
export function british(source) {
  const first = source.replace(/\\+/g, 'ɜ').replace(/ɜ : ?/g, 'ɜ:').split(variantBreak)[0]
  let signs = first.replace(/[[\]/]/g, '').trim().replace(/\s+/g, ' ').replace(/[^a-f]/g, c => lookAlikes[c] ?? c)
  if (!/[ɪʊ]/.test(signs)) signs = modernVowels(signs)
  signs = signs.replace(/əː/g, 'ɜː').replace(/ɒː/g, 'ɔː').replace(/ɔ(?![ːɪ])/g, 'ɒ').replace(/ˌ+(?=ˈ|$)/g, '')
  return /^[a-zæðŋɑɒɔəɜɡɪʃʊʌʒθˈˌː() -]+$/.test(signs) ? signs : ''
}

const vowels = {
  AA: 'ɑː', AE: 'æ', AH: 'ʌ', AO: 'ɔː', AW: 'aʊ', AY: 'aɪ', EH: 'e', ER: 'ɜːr', EY: 'eɪ', IH: 'ɪ', IY: 'iː', OW: 'oʊ',
  OY: 'ɔɪ', UH: 'ʊ', UW: 'uː',
}
const weakVowels = { AH: 'ə', ER: 'ər', IY: 'i', UW: 'u' }
const consonants = { CH: 'tʃ', DH: 'ð', G: 'ɡ', HH: 'h', JH: 'dʒ', NG: 'ŋ', SH: 'ʃ', TH: 'θ', Y: 'j', ZH: 'ʒ' }

/** The longest run of consonants at the end of a text that can begin a syllable. */
const onset = /(?:s[ptk][rlwj]?|s[mnlw]|[pbkɡf][rl]|[tdθʃ]r|[tdkɡ]w|[pbkɡfvmh]j|tʃ|dʒ|[^ŋ])?$/

/** From ARPAbet, where the stress stands on the vowel, to signs, where it stands before the syllable. */
function fromArpabet(arpabet) {
  const phones = arpabet.split(' #')[0].split(' ')
  const marks = phones.filter(phone => /\d/.test(phone)).length > 1 ? ['', 'ˈ', 'ˌ'] : ['', '', '']
  let signs = ''
  let run = ''
  for (const phone of phones) {
    const [, name, stress] = phone.match(/^([A-Z]+)(\d)?$/)
    if (stress === undefined) {
      run += consonants[name] ?? name.toLowerCase()
      continue
    }
    // A weak final "i" is often given a second stress that nobody hears.
    const weak = stress === '0' || (phone === 'IY2' && phone === phones.at(-1))
    const vowel = (weak && weakVowels[name]) || vowels[name]
    const split = signs ? run.search(onset) : 0
    signs += run.slice(0, split) + (weak ? '' : marks[stress]) + run.slice(split)
    run = vowel.endsWith('r') ? 'r' : ''
    signs += run ? vowel.slice(0, -1) : vowel
  }
  return signs + run
}

function editDistance(a, b) {
  let row = Array.from({ length: b.length + 1 }, (_, i) => i)
  for (const sign of a) {
    const next = [row[0] + 1]
    for (let i = 0; i < b.length; i++) next.push(Math.min(next[i] + 1, row[i + 1] + 1, row[i] + (sign !== b[i])))
    row = next
  }
  return row.at(-1)
}

/** Without what always differs between the two accents. */
const outline = signs => signs.replace(/[ːˌr()]/g, '').replace(/ɒ/g, 'ɑ').replace(/o/g, 'ə').replace(/^ˈ/, '')

/** Of a word's pronunciations the one that is nearest to the British: "read" is not "red" in one line and "riːd" in the other. */
export function american(word, britishSigns) {
  const variants = [word, `${word}(1)`, `${word}(2)`].filter(key => Object.hasOwn(dictionary, key)).map(key => fromArpabet(dictionary[key]))
  const distance = signs => britishSigns ? editDistance(outline(signs), outline(britishSigns)) : 0
  return variants.sort((a, b) => distance(a) - distance(b))[0] ?? ''
}

export const isSpoken = word => Object.hasOwn(dictionary, word)

const toneMarks = ['\u0304', '\u0301', '\u030c', '\u0300', '']

/** "yi4 si5" becomes "yì si". */
export function pinyin(numbered) {
  return numbered.replace(/u:/g, 'ü').replace(/ r5/g, 'r').replace(/([a-zü]+)([1-5])/gi, (_, letters, tone) => {
    const bearer = [/[ae]/i, /ou/i, /[iouü][^iouü]*$/i, /[mn]/i].map(vowel => letters.search(vowel)).find(at => at >= 0)
    if (bearer === undefined) return letters
    return (letters.slice(0, bearer + 1) + toneMarks[tone - 1] + letters.slice(bearer + 1)).normalize()
  })
}
