#pragma once

#include <QString>

#include <compare>

namespace VersionCompare {

/// Compares dotted versions by the numbers that their components begin with. "5.0" comes before "5.0.0".
std::strong_ordering compareVersion(const QString& a, const QString& b);

} // namespace VersionCompare
