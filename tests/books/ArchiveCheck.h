#pragma once

#include "books/model/ArchiveCoding.h"

#include <gmock/gmock.h>

/// Gives every stored field a value that no other has.
template <class T>
void fill(T& value, int& counter)
{
    if constexpr (std::same_as<T, QString>)
        value = QString::number(++counter);
    else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>)
        value = T(++counter);
    else if constexpr (std::ranges::range<T>)
        fill(value.emplace_back(), counter);
    else {
        const auto each = [&](const char*, auto& field) { fill(field, counter); };
        using StoredKeys::fields;
        fields(each, value);
    }
}

/// Checks that a filled record comes back whole, and answers what was stored.
template <class Record>
QVariantMap throughArchive()
{
    Record record;
    int counter = 0;
    fill(record, counter);
    const QByteArray archive = KeyedArchive::encode(record);
    EXPECT_TRUE(KeyedArchive::decode<Record>(archive) == record);
    return PropertyList::parse(archive).toMap();
}

inline qsizetype keyCount(const QVariant& record)
{
    return record.toMap().size() - 1;
}
