// Forms of English words that no rule has reached: those of a rare word, of a word's rarer part of speech ("joking"),
// or of a word that is mostly the form of another ("roses").

const formsOf = { noun: ['plural'], verb: ['third', 'past', 'participle', 'ing'], adj: ['er', 'est'] }
const prefixes = { er: '更', est: '最' }

/** Of names only those of peoples have a plural: Adams is not several Adam. */
export const inflectsAs = ({ pos, chinese }) => (pos === 'name' && /[人徒]$/.test(chinese) ? 'noun' : pos)

/**
 * Rules for the forms that `table` cannot translate. `meanings` are `{ english, chinese, pos }`, the most trusted
 * first: a form takes the first that explains it.
 */
export function missingForms(table, meanings, inflect, model) {
  const known = table.singleWords()
  const rules = []
  for (const meaning of meanings.filter(({ english }) => /^[a-z]{3,}$/.test(english))) {
    for (const name of formsOf[inflectsAs(meaning)] ?? []) {
      // The dictionary lists no plural for many a noun, and the regular one is spelt like a verb's third person.
      const form = inflect(meaning.english, name) ?? inflect(meaning.english, 'third')
      if (known.has(form) || !model.has(form)) continue
      known.add(form)
      rules.push({ source: form, targets: [{ text: (prefixes[name] ?? '') + meaning.chinese, weight: 1 }] })
    }
  }
  return rules
}
