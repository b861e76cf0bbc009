// Stands in every page of a lesson before the page's own scripts. See docs/lessons.md.
(() => {
  if (window.Kemlin?.exec) return

  const waiting = []
  let running = null
  let ready = true

  function sendNext() {
    if (!ready || waiting.length === 0) return
    ready = false
    running = waiting.shift()
    // Going to an address cuts short a page that is still being read, so a page from the web waits until it has been.
    const { link } = running
    if (window.host?.tell) host.tell('command', link)
    else if (document.readyState === 'complete') location.href = link
    else addEventListener('load', () => setTimeout(() => { location.href = link }))
  }

  const queue = {
    get ready() { return ready },
    /** The app sets it after each command. */
    set ready(value) {
      ready = Boolean(value)
      if (!ready) return
      running?.resolve()
      running = null
      sendNext()
      // The app waits with a turn of the page until then. An answer may yet lead to another command.
      if (ready) setTimeout(() => ready && window.host?.tell?.('idle'))
    },
  }

  window.Kemlin = {
    queue,

    /** Sends "Class.method" with its arguments. The promise is kept once the app has carried it out and answered. */
    exec(command, ...values) {
      // The app drops one closing slash: without it, an empty last argument would be lost.
      const link = `rarurudi://${command}/${values.map(value => `${encodeURIComponent(value)}/`).join('')}`
      return new Promise(resolve => {
        waiting.push({ link, resolve })
        sendNext()
      })
    },

    /** The form in which commands take texts. */
    base64: text => btoa(Array.from(new TextEncoder().encode(text), byte => String.fromCharCode(byte)).join('')),
  }

  window.dictIos = { audioState: { time: 0, isPaused: 'true' } }

  const events = new EventTarget()
  window.jni = {
    on: (name, listener) => events.addEventListener(name, listener),
    off: (name, listener) => events.removeEventListener(name, listener),
    fire(name) { events.dispatchEvent(new Event(name)) },
  }
})()
