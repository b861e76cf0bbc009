// What the app calls, and what the page tells it.
'use strict'

// The app's number for what is shown; it comes back with every report.
let shownNumber = 0

const pageHeight = () => Math.ceil(document.body.getBoundingClientRect().height)

// Draws one dictionary's model, as a section of the result list or in full as a page of its own.
function render(id, model, full, number) {
  const dictionary = dictionaryFor(id, model)
  const room = new Room(full)
  shownNumber = number
  document.documentElement.classList.toggle('full', full)
  document.body.replaceChildren(box('main', dictionary.draw(model, room)) ?? '')

  // What the server left out has to be fetched; what only lacks room is there already.
  const cutByServer = model?.more === true
  const hasMore = !full && dictionary.more && (room.cut || cutByServer)
  return {
    height: pageHeight(),
    more: hasMore ? { title: dictionary.more, local: !cutByServer } : null,
    wordbook: dictionary.wordbook?.(model) ?? '',
  }
}

new ResizeObserver(() => host.tell('height', { number: shownNumber, height: pageHeight() })).observe(document.body)
