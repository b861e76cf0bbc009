// What the sources say about how a word is spoken, British and American, in one alphabet: the IPA.

import { dictionary } from 'cmu-pronouncing-dictionary'
import { settleStresses, settleSyllables, signs, today } from './notation.mjs'
import { align, isVowel, isWeak, markSyllables, merged, soundsOf, textOf } from './sounds.mjs'

const lookAlikes = {
  'ә': 'ə', 'є': 'e', 'ε': 'e', 'ɛ': 'e', ':': 'ː', "'": 'ˈ', 'ˊ': 'ˈ', '´': 'ˈ', 'ʹ': 'ˈ', '’': 'ˈ', ',': 'ˌ', '.': 'ˌ',
  'g': 'ɡ', '^': 'ɡ', 'ɵ': 'θ', 'ɹ': 'r', 'ɐ': 'ə', 'ɚ': 'ər', 'ɝ': 'ɜːr', '@': 'ə', '（': '(', '）': ')',
}

/** The older notation tells short vowels from long ones by the length mark alone. */
function modernVowels(text) {
  return text
    .replace(/[ɔɒ]i/g, 'ɔɪ').replace(/[əo]u/g, 'əʊ').replace(/([ea])i/g, '$1ɪ').replace(/au/g, 'aʊ')
    .replace(/i(?!ː|$| )/g, 'ɪ').replace(/u(?!ː)/g, 'ʊ')
}

const bareU = signs('(?<=[ˈˌ]C*)u(?!ː)')

const isWritten = text => /^(?:[abd-fh-npr-wzæðŋɑɒɔəɜɡɪʃʊʌʒθˈˌː -]|o(?=ʊ))+$/.test(text)

/** The sign for "u" often came out as its neighbour. */
const neighbourOfU = signs('j(?!V)|(?<=ə)j(?=[ɪiɒ])')

/** The signs that the source means; empty when they cannot be mended. */
function mendSigns(text) {
  let mended = text.replace(/[[\]/]/g, '').trim().replace(/\s+/g, ' ').replace(/[^a-f]/g, c => lookAlikes[c] ?? c)
    // In brackets stands what may be left out. An "r" at the end is, as is a weak vowel; other sounds are said.
    .replace(/\([rə]\)|[()]/g, '').replace(/(?<=[ˈˌ]) /g, '')
    .replace(/jj/g, 'ju').replace(neighbourOfU, 'u').replace(/y$/, 'i').replace(/c/g, 'k').replace(/n(?=k[st]?$)/, 'ŋ')
  const isModern = text => /[ɪʊ]/.test(text)
  // Some phrases mix both notations, and have lost the mark of a long "u": "ˌkaʊntə ˌrevəˈluʃən".
  if (isModern(mended)) mended = mended.replace(bareU, 'uː')
  mended = mended.split(' ').map(word => isModern(word) ? word : modernVowels(word)).join(' ')
  mended = mended.replace(/([ea])i(?!ː)/g, '$1ɪ').replace(/əu(?!ː)/g, 'əʊ').replace(/ɪː/g, 'iː').replace(/əː|ɜ(?!ː)/g, 'ɜː')
    .replace(/ɒː/g, 'ɔː').replace(/ɔ(?![ːɪ])/g, 'ɒ').replace(/ɑ(?!ː)/g, 'ɑː').replace(/ˌ+(?=ˈ|$)/g, '')
    // What only old people say: "ˈsjuːpə", "ɪˈljuːʒn".
    .replace(/^([ˈˌ]?)sj[uʊ]ː?/, '$1suː').replace(/(?<=ˈ)ljuː/g, 'luː').replace(/(?<=[ʃʒ])j/g, '')
  return isWritten(mended) ? mended : ''
}

/** Where the British say "ɑː" and Americans "æ". The source has the latter for many. */
const broadA = new RegExp([
  'pass(?!age|eng|i(?!ng)|o)', '(?<!c)lass(?!i|o)', '[gb]rass(?!i|e)', '(?<!o)cast(?!r|ig|ill|an)', 'fast(?!id)',
  '(?<!bal|e)last(?!ic)', 'vast(?!at)', 'pl?ast(?:er$|ers|or$|ors|ure|ime)', 'master', 'disast', 'nasty', 'ghast', 'bastard',
  '[tmlc]ask(?!et)', '[grl]asp(?!ber)', '[rh]aft', 'after', 'daft',
  '[bp]ath(?:$|s|e?d|ing|room|tub|way|finder)', 'graphs?$', 'chance', '(?<!bal)[dlv]anc(?:e|ing)', 'enhanc', 'franc(?:e$|hise)', 'trance$', 'prance',
  'branch', 'ranch', '(?<!d)grant(?!e$)', 'plant', 'slant', 'chant(?!ic)', 'vantage', 'mmand(?!eer)', 'demand', 'reprimand', 'slander', '[xs]ample',
  'rather', 'lather',
].join('|'))

/** Where they say "ɒ" and Americans "ɔː". */
const shortO = new RegExp('^off|off$|often|cloth$|gloss|thong|throng|logue$|foreign|forest|forehead|orange|tomorrow|warr[aieo]|quarr|torr|porr|' +
  '[tghs]oric|orac|coron|floren|laurel|because')

const longO = signs('ɔː(?=[fsθŋznɡ]|rV)')

function settleAccent(text, word) {
  if (/^water/.test(word)) return text.replace('wɒt', 'wɔːt')
  if (shortO.test(word)) return text.replace(longO, 'ɒ')
  return broadA.test(word) && !/ɑː/.test(text) ? text.replace(/æ(?=(?:s|f|θ|ð|n[tsd]|mp)(?!.*æ))/, 'ɑː') : text
}

/** What parts variants. Elsewhere a comma or full stop marks a second stress, or it may do either. */
const variantBreak = /[;；，]|[.,] |[.,](?=-|[^;,.]*-(?:[;,.]|$))/
const doubtfulBreak = /(?<=['ˈ][^ ]*),(?=[^ ]*['ˈ])|(?<=^[^'ˈˊ]+)[,.](?=[^'ˈˊ]+$)/

/** The British transcriptions that the source may mean. */
export function british(source, word) {
  const texts = source.replace(/\\+/g, 'ɜ').replace(/ɜ : ?/g, 'ɜ:').replace(/[强弱]/g, '').split(variantBreak)
    .flatMap(text => [...text.split(doubtfulBreak), text]).map(mendSigns).filter(text => text && !/^-|-$/.test(text))
  return [...new Set(texts.map(text => today(settleAccent(text, word), word)))]
}

/** From the IPA of a synthetic voice, which marks stress before the vowel. */
export function fromVoice(text, word) {
  const mended = text.trim().replace(/[\u0300-\u036f]/g, '').replace(/(?<=ˈ)i(?=ə)|i(?=əɹ)/g, 'ɪ').replace(/[ɛɹɐ]/g, c => lookAlikes[c])
    .replace(/(?<=^(?:[ɪeʌ]|k[əɒ]))ŋ(?=[kɡ][lrw]?ˈ)/, 'n')
  return isWritten(mended) ? today(textOf(markSyllables(soundsOf(mended))), word) : ''
}

const vowels = {
  AA: 'ɑː', AE: 'æ', AH: 'ʌ', AO: 'ɔː', AW: 'aʊ', AY: 'aɪ', EH: 'e', ER: 'ɜːr', EY: 'eɪ', IH: 'ɪ', IY: 'iː', OW: 'oʊ',
  OY: 'ɔɪ', UH: 'ʊ', UW: 'uː',
}
const weakVowels = { AH: 'ə', ER: 'ər', IY: 'i', UW: 'u' }
const consonants = { CH: 'tʃ', DH: 'ð', G: 'ɡ', HH: 'h', JH: 'dʒ', NG: 'ŋ', SH: 'ʃ', TH: 'θ', Y: 'j', ZH: 'ʒ' }

/** From ARPAbet. The stress marks stand before the vowels, as there. */
function fromArpabet(arpabet) {
  const phones = arpabet.split(' #')[0].split(' ')
  return phones.map(phone => {
    const [, name, stress] = phone.match(/^([A-Z]+)(\d)?$/)
    if (stress === undefined) return consonants[name] ?? name.toLowerCase()
    // A weak final "i" is often given a second stress that nobody hears.
    const weak = stress === '0' || (phone === 'IY2' && phone === phones.at(-1))
    return (weak ? '' : ['', 'ˈ', 'ˌ'][stress]) + ((weak && weakVowels[name]) || vowels[name])
  }).join('')
    .replace(/hw/g, 'w').replace(/rr/g, 'r').replace(/(?<=a[ɪʊ])r(?=$|[bdmnsztl])/g, 'ər')
    .replace(/iː(?=r)/g, 'ɪ').replace(/uː(?=r)/g, 'ʊ').replace(/(?<=[ʃʒj])[əu]w(?=[ˈˌ]?[əɪeæ])|(?<=[nd])[əu]w(?=[əɪ])/g, 'u')
}

const stressLate = text => text.replace(/ˈ(?=.*[ˈˌ])/g, 'ˌ').replace(/ˌ(?!.*[ˈˌ])/, 'ˈ')

/** Where two stresses are said to lead, either may: "ˈaʊtˈsaɪd", "ˈbeɪsˈbɔːl". */
const withOneLead = text => (/ˈ.*ˈ/.test(text) ? [stressLate(text), text.replace(/(?<=ˈ.*)[ˈˌ]/g, '')] : [text])

export const isSpoken = word => Object.hasOwn(dictionary, word)

/** British spellings and the American ones. */
const respellings = [
  [/our/, 'or'], [/re$/, 'er'], [/is(?=e[drs]?$|ers?$|ing$|ation)/, 'iz'], [/ys(?=e|ing)/, 'yz'], [/ll(?=e|i)/, 'l'],
  [/(?<=i)l(?=ful|ment|s?$)/, 'll'], [/ence$/, 'ense'], [/ogue$/, 'og'], [/mme$/, 'm'], [/ae|oe/, 'e'], [/-/, ''],
]

/** The word as Americans say it, in all ways known. */
function americanVariants(word) {
  const respelt = () => respellings.map(([from, to]) => word.replace(from, to)).find(other => other !== word && isSpoken(other))
  const spelling = isSpoken(word) ? word : word.length > 3 && respelt()
  if (!spelling) return []
  return [spelling, `${spelling}(1)`, `${spelling}(2)`, `${spelling}(3)`].filter(isSpoken)
    .flatMap(key => withOneLead(fromArpabet(dictionary[key])))
}

function closest(texts, british) {
  const variants = texts.map(text => markSyllables(soundsOf(text))).map(sounds => ({ sounds, ...align(british, sounds) }))
  return variants.reduce((a, b) => b.cost < a.cost ? b : a, { cost: Infinity })
}

/** Gives an American transcription what both accents share of the British one: weak vowels, and where syllables begin. */
function settleAmerican(pairs) {
  pairs.forEach(([b, a], i) => {
    // Where the British need no vowel before "l" or "n", Americans need none either: "ˈdʒentlmən".
    const [nextB, nextA] = pairs[i + 1] ?? []
    if (!b && isWeak(a) && /^[ɪə]$/.test(a.sign) && /^[ln]$/.test(nextA?.sign))
      a.sign = nextB?.sign === nextA.sign && !isVowel(pairs[i - 1]?.[1]) ? '' : 'ə'
    if (!b || !a) return
    if ((b.sign === 'i' && a.sign === 'j') || (b.sign === 'ʃ' && a.sign === 'tʃ')) a.sign = b.sign
    if (!isVowel(a)) return
    // The source often has the vowel of "bed" before "r", and that of "father" for the one of "law".
    if ((b.sign === 'æ' && a.sign === 'e') || (b.sign === 'ɔː' && a.sign === 'ɑː')) a.sign = b.sign
    if (!a.stress && a.sign === 'ə' && b.sign === 'ʌ') a.sign = 'ʌ'
    if (a.stress === 'ˈ' || !isWeak(b)) return
    const isBeforeLead = pairs.slice(i).some(([, later]) => later?.stress === 'ˈ')
    if (a.sign === 'oʊ' && b.sign === 'ə' && isBeforeLead) a.sign = 'ə'
    const isFull = a.sign === 'e' && pairs[i + 1]?.[1]?.sign === 'r'
    if (/^(?:[əɪiuʊeæʌ]|[uiɜ]ː)$/.test(a.sign) && /^(?:[əɪiuʊ]|[ui]ː)$/.test(b.sign) && !isFull) a.sign = b.sign
    else if (a.sign === 'ə') a.sign = { 'ɜː': 'ɜː', 'ɒ': 'ɑː', 'ʊə': 'ʊ' }[b.sign] ?? 'ə'
  })
  if (!pairs.some(([b, a]) => b?.stress === 'ˈ' && a?.stress === 'ˈ')) return
  for (const [, a] of pairs) if (a) a.mark = ''
  pairs.forEach(([b], i) => {
    const first = b?.mark && pairs.slice(i).find(([, a]) => a)
    if (first) first[1].mark = b.mark
  })
}

/** Where Americans say "ɔː" for the British "ɒ"; the source has the vowel of "hot" for some. */
const openO = /(?<![pf])oss(?!i|om|am|et|al|us)|(?<!pr)off|oft|(?<!h)osts?$|costl|cough|[lrsw]ong(?!i)|oths?$/

/** Words with a late stress, though the source may have "ˈoʊvərˌkʌm" and "ˈsɜːrkjəˌleɪʃn". */
const stressedLate = /^(over|under|out)|(ation|ility)s?$/

// Vowels that the American source has for weak ones, in a syllable that is stressed: "ˌriːkəˈnekt", "ˌtɜːrmɪˈneɪʃn".
const stressedShort = signs('(?<=[ˈˌ]C*[iu])(?=C|[ˈˌ]|$)')
const stressedEr = signs('(?<=[ˈˌ]C*)ə(?=r(?!V))')

/** Each word as Americans say it, with the stress that it has in the phrase: "ˈpeɪpər klɪp". */
function americanPhrase(words, britishTexts) {
  const texts = words.map((word, i) => {
    const [mark = ''] = britishTexts[i]?.match(/ˈ/) ?? britishTexts[i]?.match(/ˌ/) ?? []
    const text = britishTexts[i] && american(word, britishTexts[i])
    return /[ˈˌ]/.test(text) ? text.replace(mark ? /ˈ/ : /[ˈˌ]/g, mark) : text && mark + text
  })
  return texts.length === britishTexts.length && texts.every(Boolean) ? texts.join(' ') : ''
}

/** Of a word's pronunciations the one that is nearest to the British: "read" is not "red" in one line and "riːd" in the other. */
export function american(word, britishText) {
  if (word.includes(' ')) return americanPhrase(word.split(' '), britishText.split(' '))
  const variants = americanVariants(word)
  const late = stressedLate.test(word) ? variants.map(stressLate) : []
  const { sounds, pairs, cost } = closest([...variants, ...late], soundsOf(britishText))
  if (!sounds) return ''
  if (cost < 2.5) settleAmerican(pairs)
  settleStresses(sounds)
  let text = settleSyllables(textOf(sounds).replace('əə', 'ə').replace(/(?<=(?:^|[ˈˌ])s?[tdn])j(?=[uʊ])/, ''))
    .replace(stressedShort, 'ː').replace(stressedEr, 'ɜː')
  if (openO.test(word)) text = text.replace(/ɑː(?=[sfŋθ])/, 'ɔː')
  return sounds.filter(isVowel).length === 1 ? text.replace('ər', 'ɜːr') : text
}

/** Where the British may keep sounds apart or not, today's dictionaries go with the Americans: "ˈɪʃuː", "ˌedʒuˈkeɪʃn". */
function modernise(british, pairs) {
  for (const [b, a] of pairs) {
    if (!a || !b) continue
    if (b.sign === 'əʊ' && a.sign === 'ə' && isWeak(b) && b !== british.at(-1)) b.sign = 'ə'
    const at = british.indexOf(b)
    const [second, third] = british.slice(at + 1)
    if (merged[a.sign] !== b.sign + second?.sign || !isWeak(third) || (third.sign === 'uː' && third !== british.at(-1))) continue
    b.sign = a.sign
    british.splice(at + 1, 1)
  }
  return textOf(british)
}

/** A British transcription, and how far it is from the word's American ones: from 1 on one of them is wrong. */
export function compare(word, text) {
  const sounds = soundsOf(text)
  const { pairs, cost } = closest(americanVariants(word), sounds)
  return { text: cost < 1 ? modernise(sounds, pairs) : text, doubt: cost }
}

const toneMarks = ['\u0304', '\u0301', '\u030c', '\u0300', '']

/** "yi4 si5" becomes "yì si", and "ka3 la1 O K" "kǎ lā OK". */
export function pinyin(numbered) {
  const joined = numbered.replace(/(?<=\b[a-z]) (?=[a-z]\b)/gi, '')
  return joined.replace(/u:/g, 'ü').replace(/ r5/g, 'r').replace(/([a-zü]+)([1-5])/gi, (_, letters, tone) => {
    const bearer = [/[ae]/i, /ou/i, /[iouü][^iouü]*$/i, /[mn]/i].map(vowel => letters.search(vowel)).find(at => at >= 0)
    if (bearer === undefined) return letters
    return (letters.slice(0, bearer + 1) + toneMarks[tone - 1] + letters.slice(bearer + 1)).normalize()
  })
}
