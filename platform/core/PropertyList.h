#pragma once

#include "core/Files.h"

#include <QVariant>

/// Property lists as trees of QVariantMap, QVariantList, QString, QByteArray, QDateTime, bool, qint64 and double.
namespace PropertyList {

enum class Format { Xml, Binary };

/// A reference to another object of a keyed archive.
struct Uid {
    quint64 value = 0;
    bool operator==(const Uid&) const = default;
};

/// Either format; invalid when the bytes are no property list.
QVariant parse(const QByteArray& bytes);
/// Invalid values inside maps and lists are left out.
QByteArray serialize(const QVariant& root, Format format = Format::Xml);

/// Invalid when the file is missing or damaged.
QVariant read(const QString& path);
bool write(const QString& path, const QVariant& root, Format format = Format::Xml,
           Files::Access access = Files::Access::Normal);

} // namespace PropertyList
