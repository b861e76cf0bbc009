// Makes the built-in dictionary:  node built-in.mjs PACKER CHINESE_WORD_COUNTS FOLDER

import { chineseModels, loadChinese, shortChinese } from './chinese.mjs'
import { allSpellings, englishModel, lastRank, loadEnglish, shortDefinition, spellingPlace } from './english.mjs'
import { isRude } from './manners.mjs'
import { putUsualFirst, readBackwards } from './openings.mjs'
import { pack } from './packer.mjs'

const [packer, counts, folder] = process.argv.slice(2)

function row(entry, trs, models, place = 0) {
  const { ukphone = '', usphone = '', phone = '' } = models[0]
  const rank = isRude(entry) ? lastRank : entry.rank
  return [entry.word, rank, trs, ukphone, usphone, phone, JSON.stringify({ word: models }), place]
}

function* rows() {
  const chinese = loadChinese(counts)
  const english = loadEnglish(chinese)
  putUsualFirst(chinese, readBackwards(english))
  for (const usual of english.values()) {
    for (const entry of allSpellings(usual)) yield row(entry, shortDefinition(entry), [englishModel(entry)], spellingPlace(entry))
  }
  for (const entry of chinese.values()) yield row(entry, shortChinese(entry), chineseModels(entry))
}

await pack(packer, 'index', folder, rows())
