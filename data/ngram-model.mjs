// A back-off trigram model in memory. Probabilities are plain ones here; only the file has logarithms.

/** What a word is given that the model has never seen. */
const unseen = 1e-8

/** An n-gram, and as a history the n-grams that go on from it. */
const node = (probability, backOff = 1) => ({ probability, backOff, next: null })

const logarithm = value => Math.round(100 * Math.log10(value)) / 100

function link(history, word, child) {
  (history.next ??= new Map()).set(word, child)
}

export class NgramModel {
  #words = new Map()
  #threshold

  /** N-grams that change the model's entropy by less than the threshold are left out. */
  constructor(threshold) {
    this.#threshold = threshold
  }

  has(word) {
    return this.#words.has(word)
  }

  unigram(word) {
    return this.#words.get(word)?.probability ?? unseen
  }

  /** How often the two words stand together; 0 unless the model knows them as a pair. */
  joint(first, second) {
    return this.unigram(first) * (this.#words.get(first)?.next?.get(second)?.probability ?? 0)
  }

  /** Of the words in a row, whatever stands before them. */
  probability(words) {
    return words.reduce((product, word, i) => product * this.#conditional(words[i - 2], words[i - 1], word), 1)
  }

  #conditional(first, second, word) {
    const near = this.#words.get(second)
    const far = this.#words.get(first)?.next?.get(second)
    const shorter = near?.next?.get(word)?.probability ?? (near?.backOff ?? 1) * this.unigram(word)
    return far?.next?.get(word)?.probability ?? (far?.backOff ?? 1) * shorter
  }

  // Building: all words, then all bigrams, then all trigrams, then normalise().

  addWord(word, probability, backOff = 1) {
    this.#words.set(word, node(probability, backOff))
  }

  addBigram(first, word, probability, backOff) {
    const history = this.#words.get(first)
    if (this.#matters(history.probability, probability, history.backOff * this.unigram(word)))
      link(history, word, node(probability, backOff))
  }

  addTrigram(first, second, word, probability) {
    const unigram = this.#words.get(first)
    const history = unigram.next?.get(second)
    const shorter = history && this.#words.get(second).next?.get(word)
    if (shorter && this.#matters(unigram.probability * history.probability, probability, history.backOff * shorter.probability))
      link(history, word, node(probability))
  }

  #matters(historyProbability, probability, estimate) {
    return historyProbability * Math.abs(probability * Math.log(probability / estimate)) >= this.#threshold
  }

  /** Hands the probability of what was left out to the back-off weights. */
  normalise() {
    const spread = (history, shorter) => {
      let [left, leftOfShorter] = [1, 1]
      for (const [word, { probability }] of history.next ?? []) {
        left -= probability
        leftOfShorter -= shorter(word)
      }
      history.backOff = Math.min(2, Math.max(left, 0.005) / Math.max(leftOfShorter, 0.005))
    }
    for (const unigram of this.#words.values()) {
      spread(unigram, word => this.unigram(word))
      for (const [second, bigram] of unigram.next ?? [])
        spread(bigram, word => this.#words.get(second).next.get(word).probability)
    }
  }

  /**
   * Adds words that the model's texts did not have, such as punctuation and the tags of numbers. Each is predicted
   * where the word `comesLike` is, `share` times as often, and is followed by what follows `goesOnLike`.
   */
  addAliases(aliases) {
    const byOriginal = new Map()
    for (const alias of aliases) {
      const { backOff, next } = this.#words.get(alias.goesOnLike)
      this.#words.set(alias.word, { probability: this.unigram(alias.comesLike) * alias.share, backOff, next: this.#copyOf(next, alias) })
      byOriginal.set(alias.comesLike, [...byOriginal.get(alias.comesLike) ?? [], alias])
    }
    const predict = (history, historyProbability, mayFollow) => {
      for (const [original, copies] of history.next ? byOriginal : []) {
        const probability = history.next.get(original)?.probability
        for (const { word, share } of probability ? copies : []) {
          if (historyProbability * probability * share >= this.#threshold && mayFollow(word)) link(history, word, node(probability * share))
        }
      }
    }
    for (const unigram of this.#words.values()) predict(unigram, unigram.probability, () => true)
    for (const unigram of this.#words.values()) {
      for (const [second, bigram] of unigram.next ?? [])
        predict(bigram, unigram.probability * bigram.probability, word => this.#words.get(second).next.has(word))
    }
  }

  /** As much of what follows a word as matters for its rarer alias. */
  #copyOf(next, { comesLike, share }) {
    const copy = (children, weight) => children && new Map([...children]
      .filter(([, child]) => weight * child.probability >= this.#threshold)
      .map(([word, child]) => [word, { ...child, next: copy(child.next, weight * child.probability) }]))
    return copy(next, this.unigram(comesLike) * share)
  }

  /** Makes the words as good as impossible after `history`. */
  exclude(words, history) {
    for (const word of words) {
      link(this.#words.get(history), word, node(unseen))
      for (const { next } of this.#words.values()) next?.get(history)?.next?.delete(word)
    }
  }

  /** Makes the words less likely by the factor, unless they follow one of `histories`. */
  confine(words, histories, factor) {
    const known = words.filter(word => this.has(word))
    for (const [first, unigram] of this.#words) {
      for (const word of unigram.next ? known : []) {
        if (histories.includes(first)) link(unigram, word, unigram.next.get(word) ?? node(unigram.backOff * this.unigram(word)))
        else unigram.next.delete(word)
      }
      for (const [second, bigram] of unigram.next ?? []) {
        if (bigram.next && !histories.includes(second)) known.forEach(word => bigram.next.delete(word))
      }
    }
    for (const word of known) this.#words.get(word).probability *= factor
  }

  /** Hands the lines of the model in the ARPA format, for exactly these words, to `write`. */
  writeArpa(vocabulary, write) {
    const extend = histories => histories.flatMap(({ words, ngram }) => {
      const longer = []
      ngram.next?.forEach((child, word) => vocabulary.has(word) && longer.push({ words: `${words} ${word}`, ngram: child }))
      return longer
    })
    const unigrams = [...vocabulary].map(word => ({ words: word, ngram: this.#words.get(word) ?? node(unseen) }))
    const bigrams = extend(unigrams)
    const orders = [unigrams, bigrams, extend(bigrams)]

    write('\\data\\')
    orders.forEach((ngrams, i) => write(`ngram ${i + 1}=${ngrams.length}`))
    orders.forEach((ngrams, i) => {
      write(`\n\\${i + 1}-grams:`)
      for (const { words, ngram } of ngrams) write(`${logarithm(ngram.probability)} ${words} ${logarithm(ngram.backOff)}`)
    })
    write('\n\\end\\')
  }
}
