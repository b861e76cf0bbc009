// A transcription as a list of sounds, and a British one beside an American one.

const parts = /([ˈˌ]?)(tʃ|dʒ|[ea]ɪ|aʊ|ɔɪ|[əo]ʊ|[eɪʊ]ə(?!ʊ)|[iuɑɔɜ]ː|[^ˈˌ])/g

export const vowelSigns = 'aæeiouɑɒɔəɜɪʊʌ'

export const isVowel = sound => sound !== undefined && vowelSigns.includes(sound.sign[0])
export const isWeak = sound => isVowel(sound) && !sound.stress

/** Each sound has the stress mark that stands before it, and a vowel the stress of its syllable. */
export function soundsOf(text) {
  const sounds = [...text.matchAll(parts)].map(([, mark, sign]) => ({ mark, sign, stress: '' }))
  let stress = ''
  for (const sound of sounds) {
    stress = sound.mark || stress
    if (!isVowel(sound)) continue
    sound.stress = stress
    stress = ''
  }
  const vowels = sounds.filter(isVowel)
  if (vowels.length === 1) vowels[0].stress = 'ˈ'
  return sounds
}

export const textOf = sounds => sounds.map(({ mark, sign }) => mark + sign).join('')

/** The longest run of consonants at the end of a text that can begin a syllable. */
const onset = /(?:s[ptk][rlwj]?|s[mnlw]|[pbkɡf][rl]|[tdθʃ]r|[tdkɡ]w|[pbkɡfvmhtdn]j|tʃ|dʒ|[^ŋ])?$/

/** Moves each stress mark from its vowel to where the syllable begins. */
export function markSyllables(sounds) {
  sounds.forEach((sound, at) => {
    const { mark } = sound
    if (!mark || !isVowel(sound)) return
    let start = at
    while (start > 0 && !isVowel(sounds[start - 1]) && !/[ -]/.test(sounds[start - 1].sign)) start--
    const run = sounds.slice(start, at).map(({ sign }) => sign).join('')
    for (let coda = start > 0 ? run.search(onset) : 0; coda > 0; start++) coda -= sounds[start].sign.length
    sound.mark = ''
    sounds[start].mark = mark
  })
  return sounds
}

/** For each British vowel the American ones that it goes with. */
const kin = Object.fromEntries(Object.entries({
  'æ': 'æ e', 'ɑː': 'ɑː æ ɔː', 'ɒ': 'ɑː ɔː ʌ', 'ɔː': 'ɔː ɑː ʊ oʊ uː', 'e': 'e', 'eə': 'e æ', 'ɪə': 'ɪ iː i',
  'ʊə': 'ʊ uː u ɔː ɜː', 'əʊ': 'oʊ ə', 'ɜː': 'ɜː ə', 'ʌ': 'ʌ ɜː ə', 'iː': 'iː i ɪ', 'i': 'i iː ɪ', 'ɪ': 'ɪ i ə',
  'uː': 'uː u ʊ', 'u': 'u uː ʊ ə', 'ʊ': 'ʊ uː u ə', 'ə': 'ə',
}).map(([british, american]) => [british, american.split(' ')]))

/** What the British may say as two sounds. */
export const merged = { 'tʃ': 'tj', 'dʒ': 'dj', 'ʃ': 'sj', 'ʒ': 'zj' }

const isReduced = ({ sign }) => /^[əɪiuʊ]$/.test(sign)

/** How badly an American sound stands for a British one; above 1 when they cannot be compared. */
function distance(b, a) {
  if (isVowel(b) !== isVowel(a)) return b.sign === 'i' && a.sign === 'j' ? 0.1 : 3
  if (!isVowel(b)) return b.sign === a.sign ? 0 : b.sign === 'ʃ' && a.sign === 'tʃ' ? 0.2 : 1
  if ((b.stress === 'ˈ') !== (a.stress === 'ˈ')) return 1
  if (b.sign === a.sign || kin[b.sign]?.includes(a.sign)) return 0
  return !b.stress && (isReduced(b) || isReduced(a)) ? 0.1 : 1
}

/** What it costs that only one accent has the sound: nothing for an "r" that the British only write, little for a weak vowel. */
function lonely(sounds, at) {
  const { sign, stress } = sounds[at]
  const next = sounds[at + 1]
  if (sign === 'r') return isVowel(next) ? 1 : 0
  if (/[ -]/.test(sign)) return 0
  return (sign === 'ə' && !stress) || (sign === 'i' && next?.sign === 'ə') || sign === 'j' ? 0.2 : 1
}

/** Pairs a British transcription's sounds with an American one's. They are the same word when `cost` is below 1. */
export function align(british, american) {
  const width = american.length + 1
  const costs = new Float64Array((british.length + 1) * width)
  const steps = new Uint8Array(costs.length)
  for (let i = 0; i <= british.length; i++) {
    for (let j = i ? 0 : 1; j <= american.length; j++) {
      const at = i * width + j
      const isMerged = i > 1 && j && merged[american[j - 1].sign] === british[i - 2].sign + british[i - 1].sign
      const ways = [
        i && j ? costs[at - width - 1] + distance(british[i - 1], american[j - 1]) : Infinity,
        i ? costs[at - width] + lonely(british, i - 1) : Infinity,
        j ? costs[at - 1] + lonely(american, j - 1) : Infinity,
        isMerged ? costs[at - 2 * width - 1] + 0.2 : Infinity,
      ]
      costs[at] = Math.min(...ways)
      steps[at] = ways.indexOf(costs[at])
    }
  }
  const pairs = []
  for (let i = british.length, j = american.length; i || j;) {
    const step = steps[i * width + j]
    i -= [1, 1, 0, 2][step]
    j -= [1, 0, 1, 1][step]
    pairs.push([step === 2 ? undefined : british[i], step === 1 ? undefined : american[j]])
  }
  return { cost: costs.at(-1), pairs: pairs.reverse() }
}
