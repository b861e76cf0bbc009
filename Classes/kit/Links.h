#pragma once

#include <QStringList>
#include <QUrl>

namespace Links {

/// The schemes by which pages speak to the app.
QStringList pageSchemes();

bool isWeb(const QUrl& url);

/// Hands an address to the system's browser. Anything but http and https is refused: other schemes start programs.
bool openInSafari(const QString& address);

} // namespace Links
