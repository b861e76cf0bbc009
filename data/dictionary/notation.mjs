// One way to write how a word is spoken: that of today's learners' dictionaries.

import { isVowel, isWeak, markSyllables, soundsOf, textOf, vowelSigns } from './sounds.mjs'

/** A pattern in which V stands for the sign of a vowel, and C for that of a consonant. */
export const signs = (pattern, flags = 'g') =>
  new RegExp(pattern.replace(/V/g, `[${vowelSigns}]`).replace(/C/g, `[^${vowelSigns}ːˈˌ -]`), flags)

/** A vowel, or an "l" or "n" that does its work. */
const syllable = signs('[iuɑɔɜ]ː|[ea]ɪ|aʊ|ɔɪ|[əo]ʊ|[eɪʊ]ə|V|(?<=C)(?<![rlwj])[ln](?!V)')

export const countSyllables = text => text.match(syllable)?.length ?? 0

/** One stress leads. Those before it are second ones, and after it none is written. */
export function settleStresses(sounds) {
  const lead = sounds.findLastIndex(({ mark }) => mark === 'ˈ')
  sounds.forEach((sound, i) => {
    if (sound.mark && i !== lead) sound.mark = i < lead ? 'ˌ' : ''
  })
  // "ˌsevnˈtiːn": where two syllables go before, one of them is heard.
  const before = lead < 0 ? sounds : sounds.slice(0, lead)
  if (before.some(({ mark }) => mark) || countSyllables(textOf(before)) < 2) return
  const vowels = before.filter(isVowel)
  const full = (lead < 0 || vowels.length === 1 ? vowels : vowels.slice(0, -1)).find(({ sign }) => sign !== 'ə')
  if (!full) return
  full.mark = full.stress = lead < 0 ? 'ˈ' : 'ˌ'
  markSyllables(sounds)
}

/** Endings with a weak vowel of their own: the word's spelling, what is said after the vowel, and the vowel. */
const weakEndings = [
  [/./, /^(t[iɪ]|tɪv(l[iɪ]|nɪs)?|bə?l|bl[iɪ])$/, 'ə'],
  [/less/, /^s(l[iɪ]|n[ɪə]s)?$/, 'ə'],
  [/e[dgm]y$/, /^(d|dʒ|m)[iɪ]$/, 'ə'],
  [/ness$/, /^s$/, 'ə'],
  [/(ate|finite)(ly)?$/, /^t(l[iɪ])?$/, 'ə'],
  [/(?<!hand|spoon|mouth|cup|^arm)ful(ly|ness)?$/, /^l(i|n[ɪə]s)?$/, 'ə'],
  [/[iy](ness|thing|one|body|where|day|time|hood)$/, /^(n[ɪə]s|θɪŋ|wʌn|bɒdi|weə|deɪ|taɪm|hʊd)$/, 'i'],
]

/** Weak vowels as they are written today: "ˈhæpi", "ˈmiːdiə", "ˌsɪtʃuˈeɪʃn", "ˈpɒpjələ". */
function settleVowels(sounds, word) {
  const sign = i => sounds[i]?.sign
  const split = (i, first) => sounds.splice(i, 1, { ...sounds[i], sign: first }, { mark: '', sign: 'ə', stress: '' })

  const settleStrong = i => {
    if (sign(i) === 'ʊ' && sign(i + 1) === 'r' && isVowel(sounds[i + 2]) && !/our/.test(word)) sounds[i].sign = 'ʊə'
    if (sign(i) === 'ʊə' && word && !/r/.test(word)) split(i, 'uː')
    else if (sign(i) === 'ʊ' && isVowel(sounds[i + 1])) sounds[i].sign = 'uː'
    else if (sign(i) === 'ɪə' && /e(um|an)$/.test(word)) split(i, 'iː')
  }

  const settleWeak = i => {
    const isFirst = !sounds.slice(0, i).some(isVowel)
    const isLast = i === sounds.length - 1
    const [before, next] = [sign(i - 1), sounds[i + 1]]
    const isI = /^(ɪ|iː|i)$/.test(sign(i))
    const isU = /^(ʊ|uː|u)$/.test(sign(i))
    if (/^[ɪʊ]ə$/.test(sign(i))) {
      const isFull = (isFirst && next?.mark) || (isLast && /(ere|eer|[ydgfbt]ear|ure|our)$/.test(word))
      if (!isFull) split(i, sign(i) === 'ɪə' ? 'i' : 'u')
    } else if (sign(i) === 'ə' && before === 'j' && /^[lnmvdptbfθz]$/.test(sign(i - 2)) && /[ie][aeou]/.test(word)) {
      // "ˈsiːniə", but "ˈmɪljən" and "bɪˈheɪvjə"
      if (!/io(n|ur)|avior|iard/.test(word)) sounds[i - 1].sign = 'i'
    } else if (isI && (isVowel(next) || (isLast && !/ee$/.test(word)))) sounds[i].sign = 'i'
    else if (isU && isVowel(next)) sounds[i].sign = 'u'
    else if (isU && /^(j|ʃ|ʒ|tʃ|dʒ)$/.test(before)) {
      const isLax = before === 'j' ? /^[lr]$/.test(next?.sign) && sign(i + 2) === 'ə' : next?.sign === 'r'
      if (isLast) sounds[i].sign = 'uː'
      else if (sign(i) !== 'uː') sounds[i].sign = isLax && !next.mark ? 'ə' : 'u'
    } else if (/^[ɪʊ]$/.test(sign(i))) {
      const rest = sounds.slice(i + 1).map(sound => sound.sign).join('')
      sounds[i].sign = weakEndings.find(([spelling, end]) => spelling.test(word) && end.test(rest))?.[2] ?? sign(i)
    }
  }

  for (let i = 0; i < sounds.length; i++) {
    if (isWeak(sounds[i])) settleWeak(i)
    else if (isVowel(sounds[i])) settleStrong(i)
  }
}

/** Where "l" and "n" make a syllable of their own ("ˈteɪbl", "ˈneɪʃn", "ˈstjuːdnt"), and where they do not. */
const syllabic = [
  ['(?<![ntd])([ʃʒ])ən(?=$|[szd]$|ts?$|tli$|si?$|ʃɪp|mənt|[ -])', '$1n'],
  ['(?<=n)ʃən(?=$|[szd]$|ʃɪp|[ -])', 'ʃn'],
  ['(?<=[Vːr])([szfv])ən(?=$|[zd]$|li$|[ -])', '$1n'],
  ['(?<=[Vːr])([sz])ən(?=ts?$|t?li$|si?$)', '$1n'],
  ['(?<=(?:^|ˈ)C*V[ːɪʊə]?r?)([td])ən(?=$|[szd]$|ts?$|t?li$|si?$|[ -])', '$1n'],
  ['(?<=[lnskpf][td]|k)n(?=$|[szd]$)', 'ən'],
  ['(?<=[Vːr]n|tʃ|dʒ|[pbtdkɡfvθszʃʒm])əl(?=$|[szd]$|[ -]|mənt)', 'l'],
  ['(?<=(?!r)Cn)l$', 'əl'],
  ['(?<=(?<![ae])ɪk)əli$', 'li'],
  ['(?<=[zð])m(?=$|z$)', 'əm'],
].map(([pattern, replacement]) => [signs(pattern.replaceAll('[V', `[${vowelSigns}`)), replacement])

/** The last touch. Nobody says the "d" of "grandma", and a word of one syllable needs no mark. */
export function settleSyllables(text) {
  const settled = syllabic.reduce((text, [pattern, replacement]) => text.replace(pattern, replacement), text)
    .replace(/(?<=ɡræn)d(?=[mpfst])/, '')
  return countSyllables(settled) === 1 ? settled.replace(/[ˈˌ]/, '') : settled
}

const bareLy = signs('(?<=C)(?<!r)li$')
const syllabicL = signs('(?<=C)(?<![rlwj])l$')

/** Prefixes that keep their "s" to themselves: "dɪsˈtrʌst", but "dɪˈstrɪkt". */
const fullPrefix = new RegExp('^(sixt|mis(?!t[ao]+k)|dis(card|claim|colo|comf|connect|content|continu|count|cour[at]|para|place|pleas|' +
  'propor|prov|qu|tast|trust))')

/** Words that keep their last vowel before another: "ˈkʌntrisaɪd", "ˈhʌnimuːn". */
const firstOfTwo = new RegExp('^(alley|any|army|baby(?!lon)|belly|body|bully|candy|carry|cherry|city|clergy|copy|country|dairy|disney|' +
  'easy|entry|every|fairy|ferry|funny|handy|heavy|hobby|holly|honey|jelly|journey|jury|lady|laundry|lolly|merry|money|newly|penny|' +
  'piggy|pony|poppy|pussy|shanty|sleepy|story|volley)(?=[^aeiouy]..)')
const secondVowel = signs('(?<=^[ˈˌ]?C*V[ːɪʊə]?C+)ɪ')

const strayR = signs('(?<=V|ː)r(?![ˈˌ]?V)')
const splitOnset = signs('^(C+)([ˈˌ])', '')

/** What a letter may sound like at the beginning of a word. */
const initials = { c: 'kst', g: 'ɡd', j: 'd', k: 'kn', p: 'pf', q: 'k', s: 'sʃ', t: 'tθð', w: 'wrh', y: 'j' }

/** The source has some marks inside their syllable ("tˈrʌbl", "ˌwɜːdprˈəʊsesə"), and an "r" that only Americans say. */
function mendSyllables(source, word) {
  const text = source.replace(strayR, '').replace(splitOnset, '$2$1')
  const [, letter] = word.match(/-([a-z])/) ?? []
  // "ˌmeɪdˈʌp": here the mark is right, though it stands after a consonant.
  if (letter ? /-[aeiou]/.test(word) : !splitOnset.test(source)) return text
  const initial = `[${initials[letter] ?? letter}]`
  const marked = letter ? text.replace(signs(`(?<=V.*)(${initial}(?!C*${initial})C*)([ˈˌ])(?=V)`), '$2$1') : text
  return textOf(markSyllables(soundsOf(marked)))
}

/** Writes a British transcription as it is written today. The word's spelling tells a few sounds apart. */
export function today(text, word = '') {
  const prefix = fullPrefix.test(word) ? /(?<=k)s([ˈˌ])(?=[ptk])/g : /(?<=[kɪəe])s([ˈˌ])(?=[ptk])/g
  const sounds = soundsOf(mendSyllables(text, word).replace(/h(?=w)/g, '').replace(prefix, '$1s'))
  settleStresses(sounds)
  settleVowels(sounds, word)
  let settled = textOf(sounds)
  if (/^un/.test(word)) settled = settled.replace(/^ˌ(?=ʌnˈ)/, '')
  if (/(?<!ic)ally$/.test(word)) settled = settled.replace(bareLy, 'əli')
  if (/day$/.test(word)) settled = settled.replace(/di$/, 'deɪ')
  if (/(?<!mush)room/.test(word)) settled = settled.replace('rʊm', 'ruːm')
  if (firstOfTwo.test(word)) settled = settled.replace(secondVowel, 'i')
  return settleSyllables(settled)
}

const suffixes = [["'s", 's'], ["s'", 's'], ['es', 's'], ['s', 's'], ['ed', 'ed'], ['ing', 'ing'], ['er', 'er'], ['est', 'est']]

/** The regular ending with which `word` is made of `base`, judged by the spelling. */
export function endingOf(word, base) {
  if (!word.startsWith(base.slice(0, -2))) return undefined
  const stems = [base, base.replace(/ie$/, 'y'), base.replace(/e$/, ''), base.replace(/(?<=[^aeiou])y$/, 'i'),
    base + base.at(-1), base.replace(/c$/, 'ck')]
  return suffixes.find(([suffix]) => stems.some(stem => stem + suffix === word))?.[1]
}

const endings = {
  s: text => text + (/[szʃʒ]$/.test(text) ? 'ɪz' : /[ptkfθ]$/.test(text) ? 's' : 'z'),
  ed: text => text + (/[td]$/.test(text) ? 'ɪd' : /[pkfθsʃ]$/.test(text) ? 't' : 'd'),
  ing: text => `${text}ɪŋ`, er: text => `${text}ə`, est: text => `${text}ɪst`,
}

/** The transcription of `base` with a regular ending. */
export function inflect(text, ending, base, isAmerican = false) {
  if (/^(ing|er|est)$/.test(ending)) {
    // The "r" that the British only write is said before a vowel.
    if (!isAmerican && /r[eh]?$/.test(base)) text = text.replace(/(ə|[ɔɑɜ]ː)$/, '$1r')
    if (ending !== 'ing') text = text.replace(/ŋ$/, 'ŋɡ')
    // "ˈsɪɡnəlɪŋ", but "ˈhændlɪŋ"
    if (!/le$/.test(base)) text = text.replace(syllabicL, 'əl')
    text = text.replace(/(?<=[ʃʒtdz])n$/, 'ən')
  }
  const spoken = endings[ending](text) + (isAmerican && ending === 'er' ? 'r' : '')
  return /[ˈˌ]/.test(spoken) || countSyllables(spoken) === 1 ? spoken : `ˈ${spoken}`
}
