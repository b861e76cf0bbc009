// Writes the text files from which kemlin-pack makes the two pairs.
//
// Usage: node make-sources.mjs ENGLISH-MODEL CHINESE-MODEL-FOLDER OUTPUT-FOLDER

import fs from 'node:fs'
import { keepTimesInFront, readChineseModel } from './chinese-ngrams.mjs'
import { readChineseWords } from './chinese-words.mjs'
import { readEnglishModel } from './english-ngrams.mjs'
import { readEnglishWords } from '../english/words.mjs'
import { parseGrammar } from './grammar.mjs'
import { inflector } from './inflection.mjs'
import { makeLexicon } from './lexicon.mjs'
import { missingForms } from './missing-forms.mjs'
import { nameRules } from './names.mjs'
import { numberClasses } from './numbers.mjs'
import { PhraseTable } from './phrase-table.mjs'
import { casing, pinyinTable, traditionalToSimplified } from './word-lists.mjs'

const [englishModelPath, chineseModelFolder, output] = process.argv.slice(2)
const here = name => new URL(name, import.meta.url)

/** `produce` is given a function that takes one line. */
function writeLines(path, produce) {
  const file = fs.openSync(path, 'w')
  let chunk = ''
  produce(line => {
    chunk += line + '\n'
    if (chunk.length < 65536) return
    fs.writeFileSync(file, chunk)
    chunk = ''
  })
  fs.writeFileSync(file, chunk)
  fs.closeSync(file)
}

const models = { english: readEnglishModel(englishModelPath), chinese: readChineseModel(chineseModelFolder) }
const englishWords = readEnglishWords(models.english)
const chineseWords = readChineseWords()
const lexicon = makeLexicon(chineseWords, englishWords, models)

const grammarFiles = fs.readdirSync(here('grammar')).sort().map(name => fs.readFileSync(here(`grammar/${name}`), 'utf8'))
const grammarText = [numberClasses(), nameRules(englishWords, models.chinese), ...grammarFiles].join('\n[rules]\n')
const grammars = { c2e: parseGrammar(grammarText, 'c2e'), e2c: parseGrammar(grammarText, 'e2c') }

const handWritten = ['name', 'place', 'weekday', 'month', 'unit', 'number', 'ordinal'].flatMap(name => grammars.c2e.classes.get(name))
const capitals = casing([...lexicon.c2e, ...handWritten], englishWords)
const tools = {
  models, spell: capitals.spell, inflect: inflector(englishWords, models.english),
  classifierOf: noun => (/^(年|天|周|岁|次|分钟|秒|公里|米|公斤|元|美元|度)$/.test(noun) ? '' : chineseWords.get(noun)?.classifier ?? '个'),
}

const lists = {
  c2e: {
    't2s.properties': traditionalToSimplified(models.chinese), 'pinyin.utf8': pinyinTable(),
    'engWord.dic': capitals.words, 'engBiWord.dic': capitals.phrases,
  },
  e2c: {},
}

for (const [direction, targetModel] of [['c2e', models.english], ['e2c', models.chinese]]) {
  const table = new PhraseTable(direction, tools)
  table.addGrammar(grammars[direction], lexicon[direction])
  if (direction === 'e2c') {
    const written = Object.entries({ verb: 'verb', noun: 'noun', weekday: 'noun', adj: 'adj' })
      .flatMap(([name, pos]) => grammars.e2c.classes.get(name).map(member => ({ ...member, pos })))
    table.addRules(missingForms(table, [...written, ...lexicon.bestMeanings], tools.inflect, models.english))
    // Only now, or the table's scores would make up for it.
    keepTimesInFront(targetModel)
  }

  const folder = `${output}/${direction}`
  fs.rmSync(folder, { recursive: true, force: true })
  fs.cpSync(here(direction), folder, { recursive: true })
  fs.copyFileSync(here('NOTICE'), `${folder}/lists/NOTICE`)
  for (const [name, lines] of Object.entries(lists[direction])) writeLines(`${folder}/lists/${name}`, write => lines.forEach(write))
  writeLines(`${folder}/ngrams.arpa`, write => targetModel.writeArpa(table.targetVocabulary, write))
  writeLines(`${folder}/phrases.txt`, write => table.write(write))
}
