// What each page does once it stands. Its name is the body's class.
const byId = id => document.getElementById(id)
const two = number => String(Math.floor(number)).padStart(2, '0')
const captions = lesson.spans.map(({ start }, id) => ({ id, time: `${two(start / 60000)}:${two(start / 1000 % 60)}.${two(start % 1000 / 10)}` }))

// The sound of the page before plays on, and could not be stopped without its bar.
const silence = () => {
  send('pauseAudioPlayer')
  send('dismissAudioPlayer')
}

const pages = {
  intro() {
    silence()
    for (const button of all('.bookmark')) bindBookmark(button, button.dataset.word)
  },

  async listen() {
    const lines = all('.line')
    const mark = current => lines.forEach(line => line.classList.toggle('current', line === current))
    window.skipTo = id => {
      mark(lines[id])
      wordCard.close()
      lines[id].scrollIntoView({ block: 'center', behavior: 'smooth' })
    }
    jni.on('onAudioLoad', () => send('showAudioPlayer'))
    jni.on('onAudioComplete', async () => {
      mark(null)
      app.count('listened', 'all')
      app.keep('heard', await app.kept('heard', 0) + 1)
    })
    send('setAudioPath', 'audio', 'text.mp3')
    sendTexts('setAudioPlayerCaption', JSON.stringify(captions))

    const underline = async () => {
      const saved = await savedWords()
      for (const span of all('.word')) span.classList.toggle('saved', saved.includes(span.textContent.toLowerCase()))
    }
    lines.forEach((line, id) => {
      line.querySelector('.speaker').onclick = async () => {
        const isHeard = (await app.audioState()).isPlaying && line.classList.contains('current')
        isHeard ? send('pauseAudioPlayer') : send('playAudio', id)
      }
      splitIntoWords(line.querySelector('.english'), (...place) => {
        send('pauseAudioPlayer')
        wordCard.open(...place, underline)
      })
    })
    addEventListener('click', event => event.target.closest('.word, .word-card') || wordCard.close())
    addEventListener('keydown', event => {
      if (event.key !== 'Escape' || !wordCard.isOpen) return
      event.preventDefault()
      wordCard.close()
    })

    const translate = shown => {
      document.body.classList.toggle('untranslated', !shown)
      byId('translations').textContent = shown ? '隐藏译文' : '显示译文'
      byId('translations').onclick = () => {
        translate(!shown)
        app.keep('translated', !shown)
      }
    }
    translate(await app.kept('translated', true))
    underline()
  },

  practice() {
    send('dismissAudioPlayer')
    sendTexts('setAudioPathInBase64', '../audio/text.mp3')
    sendTexts('setAudioPlayerCaption', JSON.stringify(captions))

    // One sentence only: the next caption is the sign to stop.
    let wanted
    const mark = () => all('.gap').forEach(gap => gap.firstElementChild.classList.toggle('current', +gap.dataset.line === wanted))
    const end = () => {
      wanted = undefined
      mark()
    }
    window.skipTo = id => id === wanted || send('pauseAudioPlayer').then(end)
    jni.on('onAudioComplete', end)

    let score = 0
    for (const gap of all('.gap')) {
      gap.querySelector('.speaker').onclick = async () => {
        await send('pauseAudioPlayer')
        wanted = +gap.dataset.line
        mark()
        send('playAudioAtTime', lesson.spans[wanted].start)
      }
      const choices = all('.choices button', gap)
      const isRight = choice => choice.textContent === gap.dataset.answer
      for (const choice of choices) choice.onclick = () => {
        gap.classList.add('answered')
        for (const each of choices) each.disabled = true
        choices.find(isRight).classList.add('right')
        isRight(choice) ? ++score : choice.classList.add('wrong')
        app.keep('score', score)
        app.count('answered', choice.textContent)
      }
    }
  },

  async summary() {
    silence()
    const next = byId('next')
    if (next && dictIos.bookInfo?.ids.includes(lesson.next))
      Object.assign(next, { disabled: false, onclick: () => sendTexts('openBook', lesson.next) })
    else
      next?.append('（还没有下载）')

    const { isLoginUser, username } = await app.device()
    byId('greeting').textContent = isLoginUser === 'true' ? `${decodeURIComponent(username).split('@')[0]}，这一课学完了` : '这一课学完了'
    byId('heard').textContent = await app.kept('heard', 0)
    byId('score').textContent = `${await app.kept('score', 0)}/${lesson.gaps}`
    const entries = await Promise.all((await savedWords()).map(app.lookUp))
    byId('count').textContent = entries.length
    byId('saved').append(...entries.map(({ word, translation = '' }) => make('li', { className: 'key' }, speaker(word, 1),
      make('a', { className: 'entry', href: wordPage(word) }, make('b', { lang: 'en' }, word), ' ', translation.split('\n')[0]))))
    byId('saved').hidden = entries.length === 0
    byId('nothing').hidden = entries.length > 0
  },
}

pages[document.body.className]()
sendTexts('log', `opened ${location.pathname}`)
