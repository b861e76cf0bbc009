// British and American phonetics in one alphabet: the IPA as learners' dictionaries write it today.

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

/** The first of the source's variants; empty when it holds signs that cannot be mended. */
export function british(source) {
  const first = source.replace(/\\+/g, 'ɜ').replace(/ɜ : ?/g, 'ɜ:').split(/[;；，]|,\s|,-/)[0]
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
export function american(arpabet) {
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

const toneMarks = ['\u0304', '\u0301', '\u030c', '\u0300', '']

/** "yi4 si5" becomes "yì si". */
export function pinyin(numbered) {
  return numbered.replace(/u:/g, 'ü').replace(/ r5/g, 'r').replace(/([a-zü]+)([1-5])/gi, (_, letters, tone) => {
    const bearer = [/[ae]/i, /ou/i, /[iouü][^iouü]*$/i, /[mn]/i].map(vowel => letters.search(vowel)).find(at => at >= 0)
    if (bearer === undefined) return letters
    return (letters.slice(0, bearer + 1) + toneMarks[tone - 1] + letters.slice(bearer + 1)).normalize()
  })
}
