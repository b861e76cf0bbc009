#pragma once

#include <QVariant>

/// Reads the binary form of a property list. The library that writes it makes a node of its own for each value, which
/// for the catalog of a novel of 5,000 chapters takes a second.
namespace BinaryPropertyList {

inline constexpr char kStart[] = "bplist00";

/// Invalid when any part of it is damaged.
QVariant parse(const QByteArray& bytes);

} // namespace BinaryPropertyList
