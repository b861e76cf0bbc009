// The app's page commands, as functions that answer.
const send = (command, ...values) => Kemlin.exec(`BSPageCommands.${command}`, ...values)
const sendTexts = (command, ...texts) => send(command, ...texts.map(Kemlin.base64))

// Commands run one at a time, and each answers before it ends: the last answer is that of the command just ended.
let lastAnswer
for (const name of ['isWordInNote', 'finishAddNote', 'finishDeleteNote', 'finishQueryWord', 'finishGetBookValueWithKey', 'finishGetDeviceInfo'])
  window[name] = (...values) => { lastAnswer = values }
const ask = (command, ...texts) => sendTexts(command, ...texts).then(() => lastAnswer)

// Only the server's answers come later, and do not say which question they belong to: so one is asked at a time.
let phraseAsked = Promise.resolve()

const app = {
  lookUp: async word => JSON.parse((await ask('queryWord', word))[0]),
  phraseAt: (words, pos) => phraseAsked = phraseAsked.then(() => new Promise(resolve => {
    window.queryWordsWithPositionFinished = resolve
    sendTexts('queryWordsWithPosition', JSON.stringify({ words, pos }))
  })),
  isSaved: async word => (await ask('wordInWordBook', word))[1] === 'true',
  save: entry => sendTexts('addWordToWordBook', JSON.stringify(entry)),
  forget: word => sendTexts('deleteWordInWordBook', word),
  device: async () => JSON.parse((await ask('getDeviceInfo'))[0]),

  keep: (key, value) => sendTexts('storeCloudBookData', `${dictIos.bookId}.${key}`, JSON.stringify(value)),
  async kept(key, otherwise) {
    const [value] = await ask('getCloudBookValueWithKey', `${dictIos.bookId}.${key}`)
    return value ? JSON.parse(value) : otherwise
  },
  count: (actionName, actionValue) =>
    sendTexts('logForCloudbookInnerAction', JSON.stringify({ bookId: dictIos.bookId, actionName, actionValue })),

  audioState: () => send('getAudioState').then(() => ({ time: dictIos.audioState.time, isPlaying: dictIos.audioState.isPaused === 'false' })),
}
