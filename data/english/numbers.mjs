// How the numbers up to 99 are written in English and in Chinese.

export const digits = '零一二三四五六七八九'
const small = 'zero one two three four five six seven eight nine ten eleven twelve thirteen fourteen fifteen sixteen seventeen eighteen nineteen'.split(' ')
const tens = ['twenty', 'thirty', 'forty', 'fifty', 'sixty', 'seventy', 'eighty', 'ninety']
const oddOrdinals = { one: 'first', two: 'second', three: 'third', five: 'fifth', eight: 'eighth', nine: 'ninth', twelve: 'twelfth' }

export const chinese = n => (n < 10 ? digits[n] : (n < 20 ? '' : digits[Math.floor(n / 10)]) + '十' + (n % 10 ? digits[n % 10] : ''))
export const english = n => (n < 20 ? small[n] : tens[Math.floor(n / 10) - 2] + (n % 10 ? `-${small[n % 10]}` : ''))
export const ordinal = n => english(n).replace(/[a-z]+$/, last => oddOrdinals[last] ?? `${last.replace(/y$/, 'ie')}th`)
export const shortOrdinal = n => n + ordinal(n).slice(-2)
export const range = (first, last) => Array.from({ length: last - first + 1 }, (_, i) => first + i)
