#include "ui/desktop/DisplayServer.h"

QString DisplayServer::preferred(const QProcessEnvironment& variables)
{
    // A Wayland window learns what is copied only while it is the active one, and a click on a notice cannot raise it.
    // GNOME lets X11's do both; other desktops treat the two alike, or favour their own.
    const bool isGnome = variables.value("XDG_CURRENT_DESKTOP").split(':').contains("GNOME");
    const bool hasX11 = !variables.value("DISPLAY").isEmpty();
    return isGnome && hasX11 && variables.value("QT_QPA_PLATFORM").isEmpty() ? "xcb;wayland" : "";
}
