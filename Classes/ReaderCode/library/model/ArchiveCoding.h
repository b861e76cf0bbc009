#pragma once

#include "books/model/KeyedArchive.h"
#include "books/model/StoredKeys.h"
#include "core/PropertyList.h"

/// How KeyedArchive is made, for the sources that make it for their records. The keys of a record that StoredKeys does
/// not know are named by a `fields` in the record's own namespace.
namespace ArchiveCoding {

inline const QString kClassKey = QStringLiteral("$class");

/// What a property list holds as it is.
template <class T>
concept Plain = std::is_arithmetic_v<T> || std::same_as<T, QString> || std::same_as<T, QStringList>;

template <class T>
QVariant pack(T& value)
{
    if constexpr (Plain<T>) {
        return value;
    } else if constexpr (std::is_enum_v<T>) {
        return int(value);
    } else if constexpr (std::ranges::range<T>) {
        QVariantList list;
        for (auto& element : value)
            list.append(pack(element));
        return list;
    } else {
        QVariantMap map;
        const auto write = [&]<class Field>(const char* key, Field& field) {
            if (field != Field())
                map.insert(key, pack(field));
        };
        using StoredKeys::fields;
        map.insert(kClassKey, fields(write, value));
        return map;
    }
}

/// False when a record is not of the class expected.
template <class T>
bool unpack(const QVariant& stored, T& value)
{
    bool sound = true;
    if constexpr (Plain<T>) {
        value = stored.value<T>();
    } else if constexpr (std::is_enum_v<T>) {
        value = T(stored.toInt());
    } else if constexpr (std::ranges::range<T>) {
        for (const QVariant& element : stored.toList())
            sound &= unpack(element, value.emplace_back());
    } else {
        const QVariantMap map = stored.toMap();
        qsizetype unread = map.size() - 1;
        const auto read = [&]<class Field>(const char* key, Field& field) {
            // The record is new, so only a number can be something other than empty.
            if constexpr (std::is_scalar_v<Field>)
                field = Field();
            if (const auto found = unread > 0 ? map.find(key) : map.end(); found != map.end()) {
                sound &= unpack(*found, field);
                --unread;
            }
        };
        using StoredKeys::fields;
        const QString className = fields(read, value);
        sound &= className == map.value(kClassKey).toString();
    }
    return sound;
}

} // namespace ArchiveCoding

template <class Record>
QByteArray KeyedArchive::encode(const Record& record)
{
    // `fields` serves both directions, so it takes nothing const.
    Record copy = record;
    return PropertyList::serialize(ArchiveCoding::pack(copy), PropertyList::Format::Binary);
}

template <class Record>
std::optional<Record> KeyedArchive::decode(const QByteArray& bytes)
{
    std::optional<Record> record(std::in_place);
    if (!ArchiveCoding::unpack(PropertyList::parse(bytes), *record))
        record.reset();
    return record;
}
