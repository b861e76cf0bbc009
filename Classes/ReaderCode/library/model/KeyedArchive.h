#pragma once

#include <QByteArray>

#include <optional>

/// The stored form of shelf entries, catalogs, positions, bookmarks and notes: a binary property list in which a record
/// is a dictionary with its class name under "$class". A missing key reads as zero or empty, so such values are not
/// written; unknown keys are ignored.
namespace KeyedArchive {

template <class Record>
QByteArray encode(const Record& record);

/// Nothing for damaged bytes or a record of another class.
template <class Record>
std::optional<Record> decode(const QByteArray& bytes);

} // namespace KeyedArchive
