// The numbers up to 60. The engine translates larger ones by rule and leaves these to the phrase table.

import { chinese, digits, english, ordinal, range, shortOrdinal } from '../english/numbers.mjs'

const bothSpellings = n => [...new Set([english(n), english(n).replace('-', ' ')])].join(' | ')
const padded = n => String(n).padStart(2, '0')

export const compoundNumbers = range(21, 99).filter(n => n % 10).map(english)

/** In the notation of the files in grammar/. */
export function numberClasses() {
  const spelt = (left, words) => [`${left} = ${words}`, ...(words.includes('-') ? [`${left} < ${words.replace('-', ' ')}`] : [])]
  const counted = numbers => numbers.flatMap(n => [`${n} = ${n}`, ...(n === 2 ? ['两 = two', '二 > two'] : spelt(chinese(n), english(n)))])
  return [
    '[number]', ...counted(range(0, 60)), '@integer = @integer', '@decimal_fraction = @decimal_fraction',
    '@approximate > @approximate',
    '[few]', ...counted(range(2, 10)), '@integer = @integer', '@approximate > @approximate',
    '[dozens]', ...range(11, 60).map(n => `${chinese(n)} > ${english(n)}`),
    '[ordinal]', ...range(1, 60).flatMap(n => [`第${n} = ${shortOrdinal(n)}`, ...spelt(`第${chinese(n)}`, ordinal(n))]), '@ordinal = @ordinal',
    '[day]', ...range(1, 31).flatMap(n => [`${n} = ${n}`, `${chinese(n)} > ${n}`, `${n} < ${shortOrdinal(n)}`, `${n} < ${ordinal(n)}`]),
    '[hour]', ...counted(range(1, 12)),
    '[clock]', ...range(1, 24).flatMap(n => [`${n} > ${n}`, `${n === 2 ? '两' : chinese(n)} > ${n}`, `${n} < ${n}`]),
    '[minute]', ...range(1, 59).flatMap(n => [...new Set([padded(n), (n < 10 ? '零' : '') + chinese(n)])].map(text => `${text} > ${padded(n)}`)),
    '[pastthehour]', '点 < 00', ...range(1, 59).map(n => `点${padded(n)}分 < ${padded(n)}`),
    '[fewminutes]', ...range(1, 9).map(n => `${n} | ${chinese(n)} > ${padded(n)}`),
    '[spokenhour]', ...range(1, 12).map(n => `${n === 2 ? '两' : chinese(n)} < ${english(n)}`),
    '[spokenminute]', ...range(1, 59).map(n => (n < 10 ? `零${chinese(n)} < oh ${english(n)}` : `${chinese(n)} < ${bothSpellings(n)}`)),
    '[offset]', ...[5, 10, 20, 25].flatMap(n => [`${n} = ${n}`, ...spelt(chinese(n), english(n))]),
    '[century]', ...range(1, 22).flatMap(n => [`${n} = ${shortOrdinal(n)}`, ...spelt(chinese(n), ordinal(n))]),
    // Not 一, since 十块一斤 is a price by weight.
    '[dime]', ...range(2, 9).flatMap(n => [`${chinese(n)} > ${english(10 * n)}`, `${n} > ${10 * n}`]),
    // 一米七五 is how tall somebody is.
    '[height]', ...range(40, 99).map(n => String(n).replace(/0$/, ''))
      .map(places => `${places.replace(/\d/g, digit => digits[digit])} > 1.${places}`),
    '[roughly]', ...range(1, 8).map(n => `${n === 1 ? '一两' : (n === 2 ? '两' : chinese(n)) + chinese(n + 1)} = ${english(n)} or ${english(n + 1)}`),
    '三五 > three to five',
  ].join('\n')
}
