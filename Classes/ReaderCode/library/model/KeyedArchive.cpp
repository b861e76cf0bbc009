#include "books/model/KeyedArchive.h"

#include "books/model/StoredKeys.h"
#include "core/PropertyList.h"

namespace {

const QString kClassKey = QStringLiteral("$class");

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
        map.insert(kClassKey, StoredKeys::fields(write, value));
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
        const QString className = StoredKeys::fields(read, value);
        sound &= className == map.value(kClassKey).toString();
    }
    return sound;
}

} // namespace

template <class Record>
QByteArray KeyedArchive::encode(const Record& record)
{
    // `fields` serves both directions, so it takes nothing const.
    Record copy = record;
    return PropertyList::serialize(pack(copy), PropertyList::Format::Binary);
}

template <class Record>
std::optional<Record> KeyedArchive::decode(const QByteArray& bytes)
{
    std::optional<Record> record(std::in_place);
    if (!unpack(PropertyList::parse(bytes), *record))
        record.reset();
    return record;
}

template QByteArray KeyedArchive::encode(const Column&);
template QByteArray KeyedArchive::encode(const Rosk::Entry&);
template QByteArray KeyedArchive::encode(const Rosk::Feed&);
template QByteArray KeyedArchive::encode(const Rosk::Font&);
template QByteArray KeyedArchive::encode(const BookCatalog&);
template QByteArray KeyedArchive::encode(const BookReadInfo&);
template QByteArray KeyedArchive::encode(const Bookmark&);
template QByteArray KeyedArchive::encode(const BookMemo&);
template std::optional<Column> KeyedArchive::decode(const QByteArray&);
template std::optional<Rosk::Entry> KeyedArchive::decode(const QByteArray&);
template std::optional<Rosk::Feed> KeyedArchive::decode(const QByteArray&);
template std::optional<Rosk::Font> KeyedArchive::decode(const QByteArray&);
template std::optional<BookCatalog> KeyedArchive::decode(const QByteArray&);
template std::optional<BookReadInfo> KeyedArchive::decode(const QByteArray&);
template std::optional<Bookmark> KeyedArchive::decode(const QByteArray&);
template std::optional<BookMemo> KeyedArchive::decode(const QByteArray&);
