// Turns the free text of an English word's translation into parts of speech with their glosses.

import { readTable } from './sources.mjs'

const posNames = {
  a: 'adj.', ad: 'adv.', interj: 'int.', exclam: 'int.', suff: 'suf.', vbl: 'v.', pla: 'pl.', un: '', na: '', st: '',
}
const pos = 'n|vbl|vt|vi|v|adj|adv|ad|abbr|art|aux|a|un|na|interj|int|exclam|pla|pl|prep|pref|pron|num|conj|suff|suf|comb|phr|st'
const leadingPos = new RegExp(`^(?:(?:${pos})\\.\\s*[&,/]?\\s*)+`)
const innerPos = /[\s，；。](?=(?:n|v|vt|vi|adj|adv)\. ?[[(（\u4e00-\u9fff])(?<=[^\x00-\x7f]\s?.)/
const leadingField = /^(?:\[([\u4e00-\u9fff]{1,4})\]|【([\u4e00-\u9fff]{1,4})】|[<〈]([\u4e00-\u9fff]{1,4})[>〉](?= ?[a-z]+\.))\s*/

// "(lung 的复数)", "（tax的过去式与过去分词形式）", or the same as a line of its own.
const formName = '(?:名词)?复数|过去式|过去时|过去分词|现在分词|ing|(?:现在[式时])?第[一二三]人称(?:单数| -s)?|三单|比较级|最高级|现在[式时]'
const formOf = `“?([A-Za-z][A-Za-z .'-]*?)”?\\s*的\\s*((?:(?:${formName})[和与及或、,，]? ?)+)(?:形式)?`
const formNote = new RegExp(`\\s*[(（]\\s*${formOf}\\s*[)）]\\s*|(?:^(?:[a-z]+\\.\\s*)?|[,;，；]\\s*|(?<=[\u4e00-\u9fff]) )${formOf}$`, 'g')

/** The source names subjects by one character, which few learners can make out. */
const fieldNames = {
  医: '医学', 化: '化学', 计: '计算机', 经: '经济', 法: '法律', 电: '电子', 机: '机械', 建: '建筑', 动: '动物', 植: '植物',
  矿: '矿物', 生: '生物', 药: '药物', 气: '气象', 天: '天文', 解: '解剖', 数: '数学', 物: '物理', 商: '商业', 冶: '冶金',
  纺: '纺织', 微: '微生物', 宗: '宗教', 光: '光学', 军: '军事', 昆: '昆虫', 刷: '印刷', 摄: '摄影', 音: '音乐', 复: '复数',
  古: '古语', 俚: '俚语', 口: '口语', 罕: '罕用', 美: '美式', 英: '英式', 苏: '苏格兰', 拉: '拉丁语', 德: '德语', 日: '日语',
}

export const crowd = '网络'
export const isGeneral = part => !part.field || Boolean(part.pos)
export const isVerb = part => /\b(v|vt|vi|aux)\./.test(part.pos)

/**
 * The source has lost some characters to other alphabets, line art and signs that no font has. A gloss with such a gap
 * is kept only where there is no other.
 */
const lostCharacter = /[\u0400-\u04ff\u2500\u2501\u2503-\u257f\u3105-\u312f\ue000-\uf8ff]/g
const isWhole = gloss => !gloss.includes('□')

const spellings = new Map(readTable('spellings.tsv'))
const oldSpelling = new RegExp([...spellings.keys()].join('|'), 'g')

/** Splits at `separators` that stand outside every bracket. */
function splitOutside(text, separators) {
  const pieces = []
  let depth = 0
  let start = 0
  for (let i = 0; i < text.length; i++) {
    const c = text[i]
    if ('(（[【<〈“'.includes(c)) depth++
    else if (')）]】>〉”'.includes(c)) depth = Math.max(0, depth - 1)
    else if (depth === 0 && separators.includes(c) && !isInsideTerm(text, i)) {
      pieces.push(text.slice(start, i))
      start = i + 1
    }
  }
  pieces.push(text.slice(start))
  return pieces
}

/** "1,2-二氯乙烷", "10,000" and "Research, Development and Testing" are one gloss each. */
const isInsideTerm = (text, i) => text[i] === ',' && /^[\w'.], ?\w/.test(text.substr(i - 1, 4))

/** Chinese text gets Chinese punctuation. */
function tidy(gloss) {
  gloss = gloss.trim()
  if (!/[(.,;?!<]/.test(gloss) || !/[\u4e00-\u9fff]/.test(gloss)) return gloss
  return gloss
    .replace(/\.{3,}|…+/g, '…')
    .replace(/\s*[(（]\s*([^()（）]*?)\s*[)）]\s*/g, '（$1）')
    .replace(/（([mf])\.）$/, (_, sex) => sex === 'm' ? '（男子名）' : '（女子名）')
    .replace(/<<([^<>]+)>>/g, '《$1》')
    .replace(/<([\u4e00-\u9fff]+)>\s*/g, '〈$1〉')
    .replace(/(?<=[^\x00-\x7f])([,;?!])\s*/g, (_, sign) => ({ ',': '，', ';': '；', '?': '？', '!': '！' })[sign])
}

function parseLine(line) {
  let rest = line
  const take = pattern => {
    const match = rest.match(pattern)
    rest = rest.slice(match?.[0].length)
    return match
  }
  const [before, field, after] = [take(leadingPos), take(leadingField), take(leadingPos)]
  const names = (before ?? after)?.[0] ?? ''
  const all = [...new Set((names.match(/[a-z]+/g) ?? []).map(name => posNames[name] ?? name + '.'))]
  const part = { pos: all.join('') === 'vt.vi.' || all.join('') === 'vi.vt.' ? 'v.' : all.join(' '), field: field?.slice(1).find(Boolean) ?? '' }
  part.field = fieldNames[part.field] ?? part.field
  // What is said of a name is a sentence, not a list.
  const isName = /^(人名|地名)$/.test(part.field) || rest.includes('人名；')
  part.gloss = (isName ? [rest] : splitOutside(rest, ',;，；')).map(tidy).filter(gloss => gloss && !/DOS.部命令/.test(gloss))
  return part
}

/** General meanings, then subjects, then what the crowd said. */
const order = part => part.field === crowd ? 2 : isGeneral(part) ? 0 : 1

/** Joins parts of one kind, and drops what a subject only repeats. */
export function merge(parts) {
  const merged = []
  const said = new Set()
  for (const part of [...parts].sort((a, b) => order(a) - order(b))) {
    const same = merged.find(other => other.pos === part.pos && other.field === part.field)
    const fresh = [...new Set(part.gloss)].filter(gloss => isGeneral(part) ? !same?.gloss.includes(gloss) : !said.has(gloss))
    for (const gloss of fresh) said.add(gloss)
    if (same) same.gloss.push(...fresh)
    else if (fresh.length) merged.push({ ...part, gloss: fresh })
  }
  return merged
}

/** `parts` are {pos, field, gloss}; `formOf` is {word, relation} when the text calls the word a form of another. */
export function parseMeanings(translation) {
  let lemma
  let field = ''
  const text = translation.replace(/[\u200b\ufeff│]/g, '').replace(lostCharacter, '□')
    .replace(oldSpelling, word => spellings.get(word))
  const parts = text.split(/\\[rn]|<br ?\/?>/).flatMap(line => line.split(innerPos)).map(line => {
    line = line.replace(/\s+/g, ' ').replaceAll('\\', '').trim()
    if (line.includes('的')) {
      line = line.replace(formNote, (_, word, relation, wholeWord, wholeRelation) => {
        lemma ??= { word: word ?? wholeWord, relation: (relation ?? wholeRelation).replace(/名词| -s/g, '').replace('ing', '现在分词').trim() }
        return ''
      })
    }
    const part = parseLine(line.trim().replace('（复数）', ''))
    // A subject's text may run on over further lines.
    if (!part.pos) part.field ||= field
    field = part.pos ? '' : part.field
    return part
  })
  if (parts.some(part => part.gloss.some(isWhole))) parts.forEach(part => part.gloss = part.gloss.filter(isWhole))
  return { parts: merge(parts), formOf: lemma }
}

/** One line a part. Subjects and the crowd appear only when there is nothing else. */
export function shortLines(parts, glosses = Infinity) {
  const general = parts.filter(isGeneral)
  return (general.length ? general : parts).map(part =>
    [part.pos, part.field && `[${part.field}]`, part.gloss.slice(0, glosses).join('，')].filter(Boolean).join(' '))
}
