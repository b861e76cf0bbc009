#pragma once

#include <QString>

class QMimeData;

/// What was copied last, in whatever program.
///
/// On X11 that program is asked at every look, and Qt waits 15 s for one that hangs. So whoever reads the clipboard
/// does it here, or asks `isAnswered` before Qt does it.
namespace Clipboard {

/// False, after a second, when the program does not answer.
bool isAnswered();
/// Null when there is nothing, or nobody who answers. Valid until something else is copied.
const QMimeData* content();
QString text();

/// Whether the desktop tells the window of every change, and not only while it is the active one.
bool tellsOfEveryChange();

} // namespace Clipboard
