// Fills the rules' slots with words, and scores the resulting phrase pairs.
//
// The first score is log P(source) + log P(target | source): it decides how a sentence is cut into phrases and what
// they mean. The second is -log P(target). It takes back what the language model charges for a word being rare, so
// that the model only judges how well a word fits its neighbours. The alternatives of one rule share that score, which
// leaves the choice among "book", "a book" and "books" to the model.

import { segment } from './chinese-ngrams.mjs'

/** How much likelier words are as a phrase that is listed than side by side, for each joint, as a logarithm. */
const ruleBonus = 3
const dictionaryBonus = 1.5
/** The search gains so much from each word (c2e/settings.ini), and would take a definition for the best translation. */
const wordGain = 0.5
const longestGloss = 3

const slotPattern = /\{([a-z]+)(\d?)(?:@(\d+))?(?::([a-z]+))?\}/
const contractions = [
  [/\bcan not\b/, "can't"], [/\bcan not\b/, 'cannot'], [/\bwill not\b/, "won't"],
  [/\b(do|does|did|is|are|was|were|have|has|had|could|would|should) not\b/, "$1n't"],
  [/\b(i) am\b/, "$1'm"], [/\b(you|we|they) are\b/, "$1're"], [/\b(i|you|we|they) have\b/, "$1've"],
  [/\b(he|she|it|that|there|here|what|where|who|how|when) is\b/, "$1's"],
  [/\b(i|you|he|she|it|we|they) will\b/, "$1'll"], [/\b(i|you|he|she|we|they) would\b/, "$1'd"],
]

/** "不{verb@500:past}" as a list of texts and slots. */
function parsePattern(text) {
  return text.split(/(\{[^}]*\})/).filter(Boolean).map(piece => {
    const [, className, copy, limit, form] = piece.match(slotPattern) ?? []
    return className ? { className, name: className + copy, limit: limit && +limit, form } : piece
  })
}

const isSlot = piece => typeof piece !== 'string'

/** Every way to fill the slots, as `{ members, probability }`. */
function* fillings(slots, classes, least, chosen = { members: {}, probability: 1 }) {
  if (slots.length === 0) return yield chosen
  const [{ className, name, limit }, ...rest] = slots
  if (!classes.has(className)) throw new Error(`There is no class "${className}"`)
  for (const member of classes.get(className).slice(0, limit)) {
    const probability = chosen.probability * member.probability
    if (probability >= least) yield* fillings(rest, classes, least, { members: { ...chosen.members, [name]: member }, probability })
  }
}

export class PhraseTable {
  targetVocabulary = new Set(['<s>', '</s>'])
  /** For "source ||| target", where its two scores are. */
  #pairs = new Map()
  #scores = []
  #segments = new Map()
  #fromChinese
  #tools

  /** `tools` are `{ models, inflect, classifierOf, spell }`. */
  constructor(direction, tools) {
    this.#fromChinese = direction === 'c2e'
    this.#tools = tools
  }

  addGrammar({ classes, rules }, lexicon) {
    this.addRules(rules, this.#withDictionary(classes, rules, lexicon))
  }

  addRules(rules, classes = new Map()) {
    for (const { source, targets } of rules) {
      const pattern = parsePattern(source)
      const parsed = targets.map(({ text, weight }) => ({ pattern: parsePattern(text), weight }))
      const mentions = [pattern, ...parsed.map(target => target.pattern)].flat()
      const slots = pattern.filter(isSlot).map(slot =>
        ({ ...slot, limit: mentions.find(({ name, limit }) => name === slot.name && limit)?.limit }))
      for (const filling of fillings(slots, classes, pattern.length > 1 ? 0.2 : 0))
        this.#addFilling(pattern, parsed, filling)
    }
  }

  /** The source words that have a translation by themselves. */
  singleWords() {
    const words = new Set()
    for (const pair of this.#pairs.keys()) {
      const end = pair.indexOf(' ')
      if (pair.startsWith(' |||', end)) words.add(pair.slice(0, end))
    }
    return words
  }

  /** The grammar's classes, followed by the dictionaries' words that the grammar does not translate itself. */
  #withDictionary(classes, rules, lexicon) {
    const sourceOf = member => (this.#fromChinese ? member.chinese : member.english)
    const standAlone = rules.map(rule => rule.source.match(/^\{([a-z]+)(@\d+)?\}$/)?.[1]).filter(Boolean)
    const given = new Set([...rules.map(rule => rule.source), ...standAlone.flatMap(name => classes.get(name) ?? []).map(sourceOf)])
    const merged = new Map([...classes].map(([name, members]) => [name, [...members]]))
    const [nouns, verbs, adjectives] = ['noun', 'verb', 'adj'].map(name => new Set(classes.get(name).map(sourceOf)))
    // An English word that is listed as a noun still needs the forms of its verb ("raining"), and the other way round.
    const lacksForms = ({ english, pos }) => !this.#fromChinese && (pos === 'noun'
      ? verbs.has(english) && !nouns.has(english)
      : pos === 'verb' && (nouns.has(english) || adjectives.has(english)) && !verbs.has(english))
    for (const entry of lexicon) {
      if (!merged.has(entry.pos)) merged.set(entry.pos, [])
      if (!given.has(sourceOf(entry))) merged.get(entry.pos).push(entry)
      else if (lacksForms(entry)) merged.get(entry.pos).push({ ...entry, probability: entry.probability * 0.1 })
    }
    return merged
  }

  #addFilling(sourcePattern, targets, { members, probability }) {
    const pieces = this.#fill(sourcePattern, members, this.#fromChinese)
    if (!pieces) return
    const word = sourcePattern.length === 1 ? Object.values(members)[0] : undefined
    const bonus = word?.isFromDictionary ? dictionaryBonus : ruleBonus
    // A form that is commoner than its word mostly belongs to another: "leaves" is seldom the plural of "leaf".
    const { english } = this.#tools.models
    if (word?.isFromDictionary && !this.#fromChinese) probability *= Math.min(1, english.unigram(word.english) / english.unigram(pieces[0]))
    const extraWords = Object.values(members).filter(member => member.isFromDictionary)
      .reduce((sum, member) => sum + Math.max(0, member.english.split(' ').length - longestGloss), 0)
    const sourceScore = this.#fromChinese
      ? this.#chineseScore(pieces, bonus) - wordGain * extraWords
      : bonus * (pieces.join('').split(' ').length - 1)

    const model = this.#fromChinese ? english : this.#tools.models.chinese
    const options = targets.flatMap(({ pattern, weight }) => {
      const text = this.#fill(pattern, members, !this.#fromChinese)?.join('')
      if (text === undefined) return []
      return [{ weight, words: this.#fromChinese ? text.split(' ').filter(Boolean) : this.#segment(text).words }]
    })
    const likelihood = options.reduce((sum, { words }) => sum + (words.length ? model.probability(words) : 0), 0)
    for (const { words } of options) words.forEach(word => this.targetVocabulary.add(word))
    for (const source of this.#sourceTokens(pieces.join(''))) {
      for (const { words, weight } of options)
        this.#add(source, words.join(' '), sourceScore + Math.log(probability * weight), words.length ? -Math.log(likelihood) : 0)
    }
  }

  /** The texts of a pattern's pieces; nothing if a word lacks the form that is asked for. */
  #fill(pattern, members, isChinese) {
    const pieces = pattern.map(piece => (isSlot(piece) ? this.#formOf(members[piece.name], piece.form, isChinese) : piece))
    return pieces.includes(undefined) ? undefined : pieces
  }

  #formOf(member, form, isChinese) {
    if (isChinese) return (form === 'counted' ? this.#tools.classifierOf(member.chinese) : '') + member.chinese
    if (form === 'spelt') return member.spelling
    const text = this.#fromChinese ? this.#tools.spell(member.spelling) : member.english
    return form ? member.forms?.[form] ?? this.#tools.inflect(text, form) : text
  }

  #segment(text) {
    if (!this.#segments.has(text)) this.#segments.set(text, segment(text, this.#tools.models.chinese))
    return this.#segments.get(text)
  }

  #chineseScore(pieces, bonus) {
    const cuts = pieces.map(piece => this.#segment(piece))
    return cuts.reduce((sum, { words, probability }) => sum + Math.log(probability) + bonus * words.length, -bonus)
  }

  /** As the engine's tokenisers cut the text. An English phrase may also be written with contractions. */
  #sourceTokens(text) {
    if (this.#fromChinese) return [text.toLowerCase().match(/@[a-z_]+|[a-z]+|\d+(?:[:/]\d+)?|\S/gu).join(' ')]
    const spellings = new Set([text, ...(text.includes(' ') ? contractions.map(([full, short]) => text.replace(full, short)) : [])])
    return [...spellings].map(spelling => spelling.replace(/([a-z])'(?=[a-z])/g, "$1 '"))
  }

  /** Where two rules give the same pair, the better score stays. */
  #add(source, target, score, normaliser) {
    const pair = `${source} ||| ${target}`
    const index = this.#pairs.get(pair) ?? this.#scores.length
    if (this.#scores[index] + this.#scores[index + 1] / 2 >= score + normaliser / 2) return
    this.#pairs.set(pair, index)
    this.#scores[index] = score
    this.#scores[index + 1] = normaliser
  }

  write(writeLine) {
    const score = index => Math.round(10 * this.#scores[index]) / 10
    this.#pairs.forEach((index, pair) => writeLine(`${pair} ||| ${score(index)} ${score(index + 1)}`))
  }
}
