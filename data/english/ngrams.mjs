// Reads the trigram file of Debian's pocketsphinx-en-us.
//
// That file is a tree of reversed n-grams: a signature, the order, the counts, tables of 2^16 quantised values, the
// unigrams as plain records, the bigrams and trigrams packed bit by bit, and the words.

import fs from 'node:fs'

const signature = 'Trie Language Model'
const tableSize = 4 * 2 ** 16
const bitsFor = value => 32 - Math.clz32(value)
const packedSize = (count, bits) => Math.ceil((count + 1) * bits / 8) + 8

/** Fills `model` with the n-grams of up to `longest` words; with 2 it takes a fraction of the time. */
export function readNgrams(path, model, longest) {
  const file = fs.readFileSync(path)
  if (file.toString('latin1', 0, signature.length) !== signature || file[signature.length] !== 3)
    throw new Error(`${path} is not a trigram tree`)
  const [wordCount, bigramCount, trigramCount] = [0, 1, 2].map(i => file.readUInt32LE(signature.length + 1 + 4 * i))
  const [wordBits, childBits] = [bitsFor(wordCount), bitsFor(trigramCount)]
  const [bigramBits, trigramBits] = [wordBits + 32 + childBits, wordBits + 16]
  const tables = signature.length + 17
  const unigrams = tables + 3 * tableSize
  const bigrams = unigrams + 12 * (wordCount + 1)
  const trigrams = bigrams + packedSize(bigramCount, bigramBits)
  const words = file.toString('utf8', trigrams + packedSize(trigramCount, trigramBits) + 4).split('\0', wordCount)

  const value = offset => Math.exp(file.readFloatLE(offset) * Math.log(1.0001))
  const [bigramValues, backOffs, trigramValues] =
    [0, 1, 2].map(table => Float64Array.from({ length: 2 ** 16 }, (_, i) => value(tables + table * tableSize + 4 * i)))
  const bits = (base, position, length) => (file.readUInt32LE(base + (position >>> 3)) >>> (position & 7)) & (2 ** length - 1)
  const bigramField = (i, offset, length) => bits(bigrams, i * bigramBits + offset, length)
  const firstBigram = id => file.readUInt32LE(unigrams + 12 * id + 8)
  const firstTrigram = i => bigramField(i, wordBits + 32, childBits)
  const eachBigram = visit => words.forEach((word, id) => {
    for (let i = firstBigram(id); i < firstBigram(id + 1); ++i) visit(words[bigramField(i, 0, wordBits)], word, i)
  })

  words.forEach((word, id) => model.addWord(word, value(unigrams + 12 * id), value(unigrams + 12 * id + 4)))
  // A start is never predicted, but as a history it is as frequent as an end.
  model.addWord('<s>', model.unigram('</s>'), value(unigrams + 12 * words.indexOf('<s>') + 4))
  eachBigram((first, word, i) =>
    model.addBigram(first, word, bigramValues[bigramField(i, wordBits + 16, 16)], backOffs[bigramField(i, wordBits, 16)]))
  if (longest < 3) return
  eachBigram((second, word, i) => {
    if (firstTrigram(i) === firstTrigram(i + 1) || !model.joint(second, word)) return
    for (let j = firstTrigram(i); j < firstTrigram(i + 1); ++j) {
      const first = words[bits(trigrams, j * trigramBits, wordBits)]
      model.addTrigram(first, second, word, trigramValues[bits(trigrams, j * trigramBits + wordBits, 16)])
    }
  })
}
