// Reads the hand-written word classes and rules; README.md describes their notation.

const directionsOf = { '=': ['c2e', 'e2c'], '>': ['c2e'], '<': ['e2c'] }

/** "a | b *0.5 | -" */
function parseAlternatives(text) {
  return text.split(' | ').map(alternative => {
    const [, words, weight = 1] = alternative.trim().match(/^(.*?)(?: \*([\d.e]+))?$/)
    return { text: words === '-' ? '' : words, weight: +weight }
  })
}

/** `{ classes, rules }` for one direction. A rule is `{ source, targets }`, a member `{ chinese, english, ... }`. */
export function parseGrammar(text, direction) {
  const classes = new Map()
  const rules = []
  let [section, ...columns] = ['rules']
  for (const line of text.split('\n').map(raw => raw.replace(/^#.*/, '').trim()).filter(Boolean)) {
    if (line.startsWith('[')) {
      [section, ...columns] = line.slice(1, -1).split(' ')
      if (section !== 'rules' && !classes.has(section)) classes.set(section, [])
      continue
    }
    for (const statement of line.split(' ; ')) {
      const [, left, sign, right] = statement.match(/^(.+?) ([=<>]) (.+)$/) ?? []
      if (!sign) throw new Error(`Neither a rule nor a word: ${statement}`)
      if (!directionsOf[sign].includes(direction)) continue
      const [sources, targets] = (direction === 'c2e' ? [left, right] : [right, left]).map(parseAlternatives)
      for (const { text: source } of sources.filter(alternative => alternative.text)) {
        if (section === 'rules') rules.push({ source, targets })
        else classes.get(section).push(...targets.map((target, i) => memberOf(source, target, i, columns, direction)))
      }
    }
  }
  return { classes, rules }
}

/** Each further meaning of a word is taken to be half as likely as the one before. */
function memberOf(source, target, position, columns, direction) {
  const [chinese, englishSide] = direction === 'c2e' ? [source, target.text] : [target.text, source]
  const [spelling, ...forms] = englishSide.split(', ')
  return {
    chinese, english: spelling.toLowerCase(), spelling, probability: target.weight * 0.5 ** position,
    forms: Object.fromEntries(columns.map((column, i) => [column, forms[i]])),
  }
}
