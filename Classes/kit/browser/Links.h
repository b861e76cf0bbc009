#pragma once

#include <QStringList>
#include <QUrl>

namespace Links {

/// The schemes that the desktop is asked to hand to the app.
inline const QStringList kIncomingSchemes = {"dictapi", "kldict", "kldictinfoline", "kldictproapp"};

/// The schemes by which pages speak to the app.
QStringList pageSchemes();

/// Hands an address to the system's browser, and says so when there is none. Anything but http and https is refused:
/// other schemes start programs.
bool openInSafari(const QString& address);

} // namespace Links
