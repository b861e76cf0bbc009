// The English language model with what written texts have and its own, which was made for speech, lacks.

import { readNgrams } from '../english/ngrams.mjs'
import { NgramModel } from '../ngram-model.mjs'
import { compoundNumbers } from './numbers.mjs'

export function readEnglishModel(path) {
  const model = new NgramModel(3e-7)
  readNgrams(path, model, 3)
  model.normalise()

  // The model was made for speech: it has neither punctuation nor digits.
  const like = (word, comesLike, share, goesOnLike = comesLike) => ({ word, comesLike, share, goesOnLike })
  model.addAliases([
    like('.', '</s>', 0.7), like('?', '</s>', 0.2), like('!', '</s>', 0.03), like(',', '</s>', 0.3, '<s>'),
    like("'s", 'of', 0.1, 'his'), like('mr.', 'mr', 1), like('@integer', 'twenty', 1, 'five'),
    like('@approximate', 'twenty', 0.3, 'hundred'),
    like('@sequence', 'nineteen', 1, 'five'), like('@decimal_fraction', 'twenty', 0.1, 'five'),
    like('@percent', 'twenty', 0.3, 'percent'), like('@fraction', 'half', 0.1), like('@ordinal', 'third', 0.3),
    like('1', 'one', 0.01), ...Array.from({ length: 59 }, (_, i) => like(String(i + 2), 'five', 0.02)),
    ...compoundNumbers.map(number => like(number, 'twenty', 1, 'five')),
  ])
  // Numbers are written with a hyphen, though the model only heard them.
  for (const number of compoundNumbers) model.exclude([number.split('-')[1]], number.split('-')[0])
  // The particles that an English sentence leaves out may be all that stands before the comma.
  model.exclude(['</s>', ',', '.', '?', '!', "'s"], '<s>')
  return model
}
