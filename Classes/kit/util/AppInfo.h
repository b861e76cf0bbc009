#pragma once

#include <QString>

/// What this build calls itself.
namespace AppInfo {

QString version();

/// Client code, version and edition, joined by dots: the "keyfrom" and "appVer" of requests.
QString keyfrom();

inline const QString kBundleIdentifier = QStringLiteral("kldict.pro");
inline const QString kVendor = QStringLiteral("AppStore");

} // namespace AppInfo
