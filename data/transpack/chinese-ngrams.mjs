// The Chinese language model, from the word trigrams of Debian's sunpinyin-data.
//
// lm_sc.t3g holds the order, the sizes of the levels, two tables of quantised values, and the levels of a tree. Each
// level ends with an extra entry, so that a node's children reach up to the first child of the next node.

import fs from 'node:fs'
import { NgramModel } from '../ngram-model.mjs'

/** The model has one word for all that is not Chinese: numbers, Latin letters, symbols. */
const foreign = '<foreign>'

/** The end of the input method's lexicon is its words by id, in UTF-32. */
function readWords(path) {
  const file = fs.readFileSync(path)
  let text = ''
  for (let offset = file.readUInt32LE(8); offset < file.length; offset += 4) text += String.fromCodePoint(file.readUInt32LE(offset))
  return text.split('\0').map(word => word || foreign)
}

function readTrigrams(path, words, model) {
  const file = fs.readFileSync(path)
  const at = offset => file.readUInt32LE(offset)
  if (at(0) !== 3 || at(4) !== 0) throw new Error(`${path} is not a trigram model of plain probabilities`)
  const probabilities = 24
  const backOffs = probabilities + 4 * 2 ** 16
  const unigrams = backOffs + 4 * 2 ** 14 + 12 * at(8)
  const bigrams = unigrams + 12 * at(12)
  const trigrams = bigrams + 12 * at(16)

  const word = entry => words[at(entry) & 0x3ffff]
  const backOff = entry => file.readFloatLE(backOffs + 4 * (at(entry) >>> 18))
  const probability = entry => file.readFloatLE(probabilities + 4 * (at(entry + 4) & 0xffff))
  const leafProbability = leaf => file.readFloatLE(probabilities + 4 * (at(leaf) >>> 18 | (at(leaf + 4) >>> 25 & 3) << 14))
  const firstChild = entry => at(entry + 4) >>> 16 | (at(entry + 8) >>> 25) << 16
  const eachChild = (entry, level, size, visit) => {
    for (let i = firstChild(entry); i < firstChild(entry + 12); ++i) visit(level + size * i)
  }
  const firsts = Array.from({ length: at(12) - 1 }, (_, i) => unigrams + 12 * i)

  for (const first of firsts) model.addWord(word(first), probability(first), backOff(first))
  for (const first of firsts)
    eachChild(first, bigrams, 12, second => model.addBigram(word(first), word(second), probability(second), backOff(second)))
  for (const first of firsts) {
    eachChild(first, bigrams, 12, second => eachChild(second, trigrams, 8,
      third => model.addTrigram(word(first), word(second), word(third), leafProbability(third))))
  }
}

export function readChineseModel(folder) {
  const model = new NgramModel(1.5e-7)
  readTrigrams(`${folder}/lm_sc.t3g`, readWords(`${folder}/pydict_sc.bin`), model)
  model.normalise()

  // The model knows no sentence starts, but what begins a clause may begin a sentence.
  const like = (word, comesLike, share) => ({ word, comesLike, share, goesOnLike: comesLike })
  model.addAliases([
    like('<s>', '，', 1), like('</s>', '。', 0.1), like('@integer', '二十', 10),
    ...['@sequence', '@decimal_fraction', '@percent', '@fraction'].map(tag => like(tag, foreign, 0.001)),
    like('@ordinal', '第三', 1), ...Array.from({ length: 61 }, (_, i) => like(String(i), '二十', 0.2)),
  ])
  return model
}

/**
 * English ends a sentence with "yesterday"; Chinese puts it first, or after the subject. The model alone dislikes the
 * English order too little for the search to move the word that far.
 */
export function keepTimesInFront(model) {
  const times = '昨天 今天 明天 前天 后天 昨晚 今晚 去年 今年 明年 上周 下周 上个月 下个月 每天 每周 每年 现在 刚才'
  const before = '<s> ， ： 我 你 他 她 我们 他们 从 直到 比 但是 因为 所以 如果 而且 觉得 认为 希望'
  model.confine(times.split(' '), before.split(' '), 1e-12)
}

const longestWord = 6

/** The likeliest way to cut a text into the model's words, and how likely it is. Latin words and tags stay whole. */
export function segment(text, model) {
  const units = text.match(/@[a-z_]+|[A-Za-z]+|\d+|\S/gu) ?? []
  const best = [{ words: [], probability: 1 }]
  for (let end = 1; end <= units.length; ++end) {
    let choice = { probability: -1 }
    for (let start = end - 1, word = ''; start >= Math.max(0, end - longestWord); --start) {
      word = units[start] + word
      const probability = start === end - 1 || model.has(word) ? best[start].probability * model.unigram(word) : -1
      if (probability > choice.probability) choice = { start, word, probability }
    }
    best.push({ words: [...best[choice.start].words, choice.word], probability: choice.probability })
  }
  return best.at(-1)
}
