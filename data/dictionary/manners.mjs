// Words that nobody wants to be offered who has not typed them.

const english = new RegExp('fuck|cocksuck|(ass|arse)-?hole|\\b(' + [
  '(bull|chicken|dog|horse)?shit', 'bastard', 'bitch', 'cunt', 'dick-?head', 'faggot', 'honk(y|ies)\\b', 'kaffir', 'kike',
  'nigg(er|a)', 'piss', 'puss(y|ies)\\b', 'sluts?\\b', 'slutt', '(cyber|tiny)sex', 'turd', 'twat', 'wank', 'whore',
].join('|') + ')', 'i')

/** What the Chinese source says of them. */
const chinese = /\([^)]*\bvulgar\b[^)]*\)|\(derog|derogatory term|\btaboo\b|\bfuck|\bcunt|\b(asshole|bullshit|slut|whore)\b|son of a bitch/

export const isRude = ({ word, readings, parts }) =>
  readings ? readings[0].senses.slice(0, 2).some(sense => chinese.test(sense))
    : english.test(word) || Boolean(parts[0]?.gloss[0].startsWith('（粗俗）'))
