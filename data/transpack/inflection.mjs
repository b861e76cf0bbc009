// The forms of English words and phrases.

const sibilant = word => word.replace(/([^aeiou])y$/, '$1ie').replace(/(s|x|z|ch|sh)$/, '$1e') + 's'
const suffixed = (word, suffix) => word.replace(/([^aeiou])y$/, suffix === 'ing' ? '$1y' : '$1i').replace(/e$/, '') + suffix
const regular = {
  third: sibilant, past: word => suffixed(word, 'ed'), participle: word => suffixed(word, 'ed'), ing: word => suffixed(word, 'ing'),
}

/** Where the dictionary lists no form, or not the usual one. */
const irregular = {
  be: { third: 'is', past: 'was', participle: 'been', ing: 'being' },
  person: { plural: 'people' }, people: { plural: 'people' },
  good: { er: 'better', est: 'best', ly: 'well' }, bad: { er: 'worse', est: 'worst' }, fast: { ly: 'fast' }, hard: { ly: 'hard' },
}

/** Returns `inflect(phrase, form)`, which gives undefined for a form that the phrase does not have. */
export function inflector(englishWords, model) {
  const listed = (word, form) => irregular[word]?.[form] ?? englishWords.get(word)?.forms[form]
  const compared = (phrase, form, adverb) => {
    const short = listed(phrase, form)
    return short && model.unigram(short) > model.joint(adverb, phrase) ? short : `${adverb} ${phrase}`
  }
  return (phrase, form) => {
    const words = phrase.split(' ')
    switch (form) {
      case 'a': return `${/^(?!uni|use|usu|eu|one)[aeiou]|^(hour|honest|honou?r)/i.test(phrase) ? 'an' : 'a'} ${phrase}`
      case 'er': return compared(phrase, form, 'more')
      case 'est': return compared(phrase, form, 'most')
      case 'ly': return [listed(phrase, form), phrase.replace(/y$/, 'i').replace(/le$/, '') + 'ly', phrase + 'ally'].find(adverb => model.has(adverb))
      case 'plural': {
        const plural = listed(words.at(-1), form)
        return plural && [...words.slice(0, -1), plural].join(' ')
      }
      default: return [listed(words[0], form) ?? regular[form](words[0]), ...words.slice(1)].join(' ')
    }
  }
}
