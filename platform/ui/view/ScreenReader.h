#pragma once

#include <QString>

class TextInput;
class View;

/// What screen readers are told. Nothing here costs anything while nobody listens.
namespace ScreenReader {

/// Tells them of views by their own names, roles and values. Before the first view is asked for.
void install();

/// For one that is switched on while the app runs.
void waitForOne();

/// A person may be somewhere else now: at another control or screen, or at a question in front of it.
void placeChanged();
/// Reads out what a key has led to without moving the focus: a row of a list, or the next card.
void moveTo(View& view);

/// What a page shows now. It is read out unless a person is busy elsewhere.
void pageSays(View& page, const QString& text);

/// Has `text` read out at once, for a notice that nobody went to.
void announce(View& notice, const QString& text);

void textChanged(TextInput& input, QString before, QString now);
void cursorMoved(TextInput& input);

} // namespace ScreenReader
