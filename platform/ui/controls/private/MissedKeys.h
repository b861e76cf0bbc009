#pragma once

class QKeyEvent;

/// An input method sees only the keys that are pressed while a text is being edited. The one that begins the editing
/// has passed it by, and perhaps others that were waiting behind that one: these are shown to it afterwards.
namespace MissedKeys {

/// To be called with the focus in the text already. True when the input method keeps the key: it becomes part of a
/// word, or comes again.
bool offer(const QKeyEvent& key);
/// The same for a key that comes to the window: does nothing unless it was waiting behind one that was offered.
bool offerIfWaiting(const QKeyEvent& key);

} // namespace MissedKeys
