// What the stand-in's shop offers. The fields are those of standin/shop/ShopItem.h, with `look`, `chapters` and `lesson`.
import { cafe, lighthouse, station } from './lessons/scripts.mjs'
import { bilingual, mobyDick, poemChapters, poemsOf, poetChapters, vocabulary } from './texts.mjs'

const [english, poetry, reading, exams, series, accounts, chosen, autumn] = ['1', '2', '3', '4', '5', '7', '21', '22']

export const lists = [
  { id: reading, name: '双语阅读', description: '一段英文，一段中文，十分钟读完一篇。' },
  { id: english, name: '英文名著', description: '未经删改的原文，长按任何单词都能查。' },
  { id: poetry, name: '古典诗词', description: '唐宋两代的名篇，有全本，也有各家的选本。' },
  { id: exams, name: '考试词汇', description: '按常用程度排列，每天四十个。' },
  { id: series, name: '连载与课程', description: '分成小册，读到哪里，下载到哪里。' },
  { id: accounts, name: '公众号', description: '关注之后，新文章就在书架上。' },
  { id: chosen, name: '编辑精选', description: '从海上的长篇到二十个字的绝句：编辑们读过不止一遍的书，都在这里。',
    look: { name: 'desert', top: 36, ink: '#6B3A26', line: '读过不止一遍的书', x: 186, y: 36 } },
  { id: autumn, name: '灯下读诗', description: '夜长的时候，适合读短的句子。', look: { name: 'camp', top: 36, ink: '#F6E7C8', line: '夜长，宜读短句', y: 40 } },
  { id: '23', name: '难书怎么读', link: '/feed/articles/3', look: { name: 'forest', top: 0, ink: '#2F5647', line: '先读完，再读懂', x: 172, y: 38 } },
]

const band = (name, more) => ({ style: 'band', name, ...more })
const slip = (name, left) => ({ style: 'slip', name, left })
const letters = (ground, mark, framed) => ({ style: 'letters', ground, mark, framed })
const night = { paper: '#22304A', ink: '#F6E7C8' }

function englishBooks() {
  const book = (id, title, range, look, summary, more) => ({
    id, title, author: 'Herman Melville', lists: [english, chosen], look, summary, chapters: mobyDick(...range), facts: ['语言：英文'], ...more })
  return [
    book('1001', 'Moby-Dick', [1, 136], band('sea', { left: 10, top: 22 }), '《白鲸》全本：一个船长，一头白鲸，一场绕过半个地球的追逐。', { reason: '权威推荐' }),
    book('1002', 'Call Me Ishmael', [1, 9], band('city', night), '《白鲸》的前九章：出海之前，在新贝德福德的两个晚上。', { reason: '编辑精选' }),
    book('1003', 'Queequeg', [10, 18], band('camp', night), '一位鱼叉手的来历，和一段不寻常的友谊。', { amount: 2, originAmount: 4 }),
    book('1004', 'The Whiteness', [41, 45], band('snow', { left: 100 }), '白色为什么让人害怕？全书最有名的几章。'),
    book('1005', 'The Town-Ho', [51, 54], band('rain'), '书中之书：在利马的客栈里讲起的一场哗变。', { amount: 1.5 }),
    book('1006', 'Cetology', [32, 35], letters('#4F7262', 'Ce', true), '把鲸像书一样分成对开本、八开本和十二开本。'),
    book('1007', 'The Chase', [132, 136], band('dawn', { left: 110, top: 20 }), '最后三天的追逐，以及唯一活下来的人。', { amount: 3, reason: '新书上架' }),
  ]
}

function poetryBooks(folder) {
  const [tang, song] = [poemsOf(`${folder}/tang300`), poemsOf(`${folder}/song100`)]
  const book = (id, title, author, chapters, look, summary, more) => ({
    id, title, author, lists: [poetry, chosen, autumn], look, summary, chapters, facts: ['语言：中文'], ...more })
  const selection = (id, poet, look, summary, more) =>
    book(id, `${poet}诗选`, poet, poemChapters([...tang, ...song].filter(poem => poem.poet === poet)), look, summary, more)
  const quatrains = tang.filter(poem => poem.lines.length === 2 && poem.lines[0].length === 12)
  return [
    book('2001', '唐诗三百首', '蘅塘退士 编', poetChapters(tang), slip('dawn', 120), '流传最广的唐诗选本，按诗人编排。', { reason: '权威推荐' }),
    book('2002', '宋诗一百首', '苏轼 等', poetChapters(song), slip('tea', 62), '唐诗像酒，宋诗像茶。'),
    selection('2003', '李白', slip('camp', 100), '举杯邀明月，对影成三人。', { reason: '编辑精选' }),
    selection('2004', '杜甫', slip('desert', 60), '会当凌绝顶，一览众山小。'),
    selection('2005', '王维', slip('forest', 30), '明月松间照，清泉石上流。', { amount: 1, originAmount: 3 }),
    selection('2006', '李商隐', slip('rain', 100), '何当共剪西窗烛，却话巴山夜雨时。', { amount: 2 }),
    selection('2007', '孟浩然', slip('field', 10), '开轩面场圃，把酒话桑麻。'),
    selection('2008', '陆游', slip('snow', 120), '山重水复疑无路，柳暗花明又一村。'),
    book('2009', '五言绝句', '王维 等', poemChapters(quatrains), slip('sea', 30), '每首二十个字，等车的工夫就能背下一首。'),
  ]
}

function bilingualBooks() {
  const book = (id, title, chapters, look, summary, more) => ({
    id, title, author: 'Kemlin 编辑部', lists: [reading, chosen], look, summary, chapters, facts: ['语言：中英双语'], ...more })
  return [
    book('3001', '灯塔看守人', [...bilingual('精选阅读').reverse(), ...bilingual('双语阅读', '知天下', '外国人说', '托福讲堂')], band('lighthouse', { left: 120, top: 14, ...night }),
      '一座孤岛，一盏每晚都要点亮的灯，和另外八篇关于远方的短文。', { amount: 6, originAmount: 12, reason: '编辑精选' }),
    book('3002', '双语晨读', bilingual(), band('desert', { left: 20, top: 30, paper: '#FBE6C2', ink: '#7A4630' }), '十六篇短文，每天早上读一篇。', { reason: '新书上架' }),
    book('3003', '咖啡馆英语', bilingual('地道口语', '生活英语'), band('lamps', { top: 14 }), '点单、寒暄、谈天气：课本上不教的说法。'),
    book('3004', '世界为什么', bilingual('知天下', '双语阅读'), band('balloons', { left: 70, top: 10 }), '海水为什么咸，雪夜为什么静。', { amount: 3 }),
    book('3005', '夜车', bilingual('精选阅读', '外国人说'), band('train', { left: 20, top: 20, ...night }), '三篇写在路上的小文章。'),
    book('3006', '词源小史', bilingual('四六级英语', '生活英语'), band('field', { left: 0, top: 26 }), '许多常用词，是从农田和茶杯里走出来的。'),
    book('3007', '读书的方法', bilingual('四六级英语', '托福讲堂', '轻松一刻'), band('shelf', { top: 0 }), '太难的书该怎么读。', { amount: 1 }),
  ]
}

function examBooks() {
  const book = (id, name, exam, mark, ground, more) => ({
    id, title: `${name}核心词汇`, author: 'Kemlin 教育', lists: [exams], look: letters(ground, mark), chapters: vocabulary(exam, 15),
    summary: `${name}新增词汇里最常用的一批，带音标和释义。`, facts: ['语言：中英双语'], reason: '应试必备', ...more })
  return [
    book('4001', '四级', 'cet4', 'CET4', '#279AEC', { isRevisedAfterDownload: true }),
    book('4002', '六级', 'cet6', 'CET6', '#3F6E9C', { amount: 4, originAmount: 8 }),
    book('4003', '考研', 'ky', 'NEEP', '#B9553D', { amount: 4 }),
    book('4004', '托福', 'toefl', 'TOEFL', '#5B6491'),
    book('4005', '雅思', 'ielts', 'IELTS', '#C8553D', { amount: 5, originAmount: 10 }),
    book('4006', 'GRE', 'gre', 'GRE', '#3A4062'),
    book('4007', '高考', 'gk', '3500', '#8FA55E'),
  ]
}

function lessons() {
  const course = { author: 'Kemlin 教育', typeName: '有声课程', lists: [series], facts: ['语言：中英双语', '带音频和逐句字幕'] }
  const part = (id, lesson, next) => ({ id, title: lesson.title, author: course.author, typeName: course.typeName, lesson: { ...lesson, next } })
  return [
    { ...course, id: '8001', title: lighthouse.title, lesson: lighthouse, look: band('lighthouse', { left: 120, top: 14, paper: '#F6E7C8', ink: '#22304A' }),
      summary: '不到一分钟的小故事：字幕跟着声音走，点任何单词都能查、能存。', reason: '新书上架' },
    { ...course, id: '8002', title: '旅行英语', look: band('train', { left: 90, top: 20, paper: '#F6E7C8', ink: '#22304A' }), sizeName: '文件数', sizeContent: '2',
      summary: '买票、点单：两段对话，先听，再练。', parts: [part('8002-1', station, { id: '8002-2', title: cafe.title }), part('8002-2', cafe)] },
  ]
}

function others() {
  const serial = (id, title, author, look, summary, parts, more) => ({
    id, title, author, typeName: '连载', lists: [series], look, summary, sizeName: '文件数', sizeContent: `${parts.length}`,
    parts: parts.map(([name, chapters], index) => ({ id: `${id}-${index + 1}`, title: name, author, chapters })), ...more })
  const account = (id, title, look, summary) => ({ id, title, author: 'Kemlin 教育', kind: 'account', typeName: '公众号', lists: [accounts], look, summary })
  const days = vocabulary('zk', 21)
  return [
    serial('5001', '白鲸连载', 'Herman Melville', letters('#346F8A', '鲸', true), '把一部长篇分成八册，一周读一册。',
      Array.from({ length: 8 }, (_, index) => [`第 ${index + 1} 册：${17 * index + 1}–${17 * index + 17} 章`, mobyDick(17 * index + 1, 17 * index + 17)])),
    serial('5002', '基础词汇21天', 'Kemlin 教育', letters('#D9A03F', '21'), '三个星期，把最基础的词再过一遍。',
      ['一', '二', '三'].map((week, index) => [`第${week}周`, days.slice(7 * index, 7 * index + 7)]), { amount: 9, originAmount: 18 }),
    { id: '6001', title: '口语课体验卡', author: 'Kemlin 教育', kind: 'card', typeName: '学习卡', lists: [series], look: letters('#BD97C7', 'Hi', true),
      summary: '购买之后，在消息中心查看使用方法。', amount: 12 },
    account('7001', '每日英语', letters('#8FA55E', 'Aa', true), '每天一篇短文，讲清一个小问题。'),
    account('7002', '夜读', band('camp', { left: 64, top: 40, ...night }), '睡前十分钟，读一首诗或一页书。'),
  ]
}

export const items = poemsFolder => [...bilingualBooks(), ...englishBooks(), ...poetryBooks(poemsFolder), ...examBooks(), ...lessons(), ...others()]
