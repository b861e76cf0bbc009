// What the lessons say. A line is [English, Chinese, speaker]; a gap is [line, word, wrong answers].
export const lighthouse = {
  title: '灯塔的一夜', english: 'A Night at the Lighthouse', scene: 'lighthouse', level: '初级 · 故事',
  lead: '暴风雨的夜里，灯塔的灯忽然灭了，海上却还有一条船。先认几个词，再听故事。',
  words: [['steep', 'adj. 陡的'], ['storm', 'n. 暴风雨'], ['lantern', 'n. 提灯'], ['harbour', 'n. 港口']],
  lines: [
    ['Martha is the keeper of an old lighthouse.', '玛莎是一座老灯塔的看守人。'],
    ['Every evening she climbs the steep stairs and turns on the lamp.', '每天傍晚，她爬上陡峭的楼梯去点灯。'],
    ['One night in November, a storm came from the west.', '十一月的一个夜里，暴风雨从西边来了。'],
    ['All of a sudden, the great lamp went out.', '突然之间，大灯灭了。'],
    ['Far away, a small boat was looking for the way home.', '远处，一条小船正在寻找回家的路。'],
    ['Martha did not give up.', '玛莎没有放弃。'],
    ['She held a lantern at the window, hour after hour.', '她在窗前举着提灯，举了一整夜。'],
    ['At dawn, the boat was safe in the harbour.', '天亮时，小船平安地停在了港口里。'],
    ['The next day, she found a basket of fish at her door.', '第二天，她在门口发现了一篮鱼。'],
    ['There was no letter, but she knew who had sent it.', '没有留信，可她知道是谁送来的。'],
  ],
  gaps: [[1, 'steep', ['deep', 'cheap']], [4, 'boat', ['coat', 'goat']], [7, 'dawn', ['down', 'noon']]],
}

export const station = {
  title: '在火车站', english: 'At the Station', scene: 'train', level: '初级 · 对话',
  lead: '你要赶今晚去爱丁堡的火车。怎么买票，怎么问站台？先认几个词，再听对话。',
  words: [['single', 'n. 单程票'], ['return', 'n. 往返票'], ['platform', 'n. 站台'], ['delay', 'n. 晚点']],
  lines: [
    ['Good evening. I would like a ticket to Edinburgh, please.', '晚上好。请给我一张去爱丁堡的票。', 'A'],
    ['Single or return?', '单程还是往返？', 'B'],
    ['Return, please. I am coming back on Sunday.', '往返，我星期天回来。', 'A'],
    ['That is forty pounds. The train leaves at half past nine.', '四十英镑。火车九点半开。', 'B'],
    ['Which platform is it, and is it on time?', '在哪个站台？准点吗？', 'A'],
    ['Platform six. There is a short delay, so take your time.', '六号站台。稍有晚点，不用着急。', 'B'],
  ],
  gaps: [[2, 'Sunday', ['Monday', 'Saturday']], [3, 'forty', ['fourteen', 'thirty']], [5, 'six', ['three', 'sixteen']]],
}

export const cafe = {
  title: '在咖啡馆', english: 'At the Café', scene: 'lamps', level: '初级 · 对话',
  lead: '下了火车，先找个地方吃早饭。怎么点单，怎么结账？先认几个词，再听对话。',
  words: [['order', 'v. 点单'], ['recommend', 'v. 推荐'], ['slice', 'n. 一片'], ['receipt', 'n. 收据']],
  lines: [
    ['Good morning. Are you ready to order?', '早上好。可以点单了吗？', 'B'],
    ['A large coffee with milk, please. What do you recommend?', '一大杯加奶的咖啡。有什么推荐的吗？', 'A'],
    ['The lemon cake has just come out of the oven.', '柠檬蛋糕刚刚出炉。', 'B'],
    ['Then I will have a slice. Can I pay by card?', '那就来一片。可以刷卡吗？', 'A'],
    ['Of course. Here is your receipt.', '当然可以。这是您的收据。', 'B'],
  ],
  gaps: [[1, 'large', ['light', 'last']], [2, 'lemon', ['melon', 'almond']], [3, 'card', ['cash', 'cart']]],
}
