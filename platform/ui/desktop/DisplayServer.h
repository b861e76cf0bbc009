#pragma once

#include <QProcessEnvironment>

/// Who shows the window, on a desktop that has both Wayland and X11.
namespace DisplayServer {

/// What to ask Qt for by QT_QPA_PLATFORM. Empty where its own choice, or the user's, is as good.
QString preferred(const QProcessEnvironment& variables);

} // namespace DisplayServer
