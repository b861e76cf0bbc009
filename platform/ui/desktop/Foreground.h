#pragma once

#include <QByteArray>

class QWindow;

/// Desktops let a window come to the front only for what a person has just done there.
namespace Foreground {

/// Shows the window in front of the others. `token` is what the desktop gave for this, and may be empty: then a desktop
/// that is strict says with a notice of its own that the window is ready.
void bring(QWindow& window, const QByteArray& token);

} // namespace Foreground
