#include "books/model/KeyedArchive.h"

#include "books/model/BookPosition.h"
#include "core/PropertyList.h"

namespace {

const QString kClassKey = QStringLiteral("$class");

// Each `fields` names the stored keys of a record, for writing and reading alike, and answers its class name.

QString fields(auto& key, Link& link)
{
    key("href", link.href);
    key("rel", link.rel);
    key("type", link.type);
    key("hreflang", link.hreflang);
    return "Link";
}

QString fields(auto& key, Author& author)
{
    key("name", author.name);
    return "Author";
}

QString fields(auto& key, RoskEntryStatus& status)
{
    key("type", status.type);
    return "RoskEntryStatus";
}

QString fields(auto& key, RoskBook& book)
{
    key("publisher", book.publisher);
    key("type", book.type);
    key("style", book.style);
    return "RoskBook";
}

/// The rest of an entry stands in the columns of its tables.
QString fields(auto& key, Column& column)
{
    key("entryId", column.entryId);
    key("title", column.title);
    key("summary", column.summary);
    key("author", column.author);
    key("updated", column.updated);
    key("coverImageLink", column.coverImageLink);
    key("coverImageThumbnailLink", column.coverImageThumbnailLink);
    key("roskEntryStatus", column.roskEntryStatus);
    key("roskBook", column.roskBook);
    return "Column";
}

QString fields(auto& key, PageInfo& info)
{
    key("fontSize", info.fontSize);
    key("portraitPageOffset", info.portrait.offset);
    key("portraitPage", info.portrait.count);
    key("landscapePageOffset", info.landscape.offset);
    key("landscapePage", info.landscape.count);
    return "PageInfo";
}

QString fields(auto& key, Section& section)
{
    key("id", section.id);
    key("title", section.title);
    key("type", section.type);
    key("indexId", section.indexId);
    key("parentId", section.parentId);
    key("sectionLink", section.sectionLink);
    key("pageInfos", section.pageInfos);
    key("localPath", section.localPath);
    key("originalLocalPath", section.originalLocalPath);
    key("pathForExport", section.pathForExport);
    key("md5", section.md5);
    key("anchor", section.anchor);
    key("sameSectionWithLast", section.sameSectionWithLast);
    key("unavailable", section.unavailable);
    key("mappingId", section.mappingId);
    key("originalIds", section.originalIds);
    return "Section";
}

QString fields(auto& key, Chapter& chapter)
{
    key("id", chapter.id);
    key("title", chapter.title);
    key("indexId", chapter.indexId);
    key("sections", chapter.sections);
    return "Chapter";
}

QString fields(auto& key, BookCatalog& catalog)
{
    key("chapters", catalog.chapters);
    key("pageInfos", catalog.pageInfos);
    key("spinearray", catalog.spineArray);
    key("localPath", catalog.localPath);
    key("pathForExport", catalog.pathForExport);
    key("fileType", catalog.fileType);
    return "BookCatalog";
}

void positionFields(auto& key, BookPosition& position)
{
    key("chapterId", position.chapterId);
    key("sectionId", position.sectionId);
    key("portraitPage", position.portraitPage);
    key("landscapePage", position.landscapePage);
    key("fontSize", position.fontSize);
    key("isOriginalSection", position.isOriginalSection);
}

QString fields(auto& key, BookReadInfo& info)
{
    positionFields(key, info);
    key("percent", info.percent);
    return "BookReadInfo";
}

QString fields(auto& key, Bookmark& bookmark)
{
    positionFields(key, bookmark);
    key("indexId", bookmark.indexId);
    key("timeString", bookmark.timeString);
    key("title", bookmark.title);
    key("percent", bookmark.percent);
    return "Bookmark";
}

QString fields(auto& key, BookMemo& memo)
{
    positionFields(key, memo);
    key("indexId", memo.indexId);
    key("timeString", memo.timeString);
    key("memoString", memo.memoString);
    key("color", memo.color);
    return "BookMemo";
}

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
        const auto read = [&]<class Field>(const char* key, Field& field) {
            field = Field();
            if (const auto found = map.find(key); found != map.end())
                sound &= unpack(*found, field);
        };
        const QString className = fields(read, value);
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
    Record record;
    return unpack(PropertyList::parse(bytes), record) ? std::optional(std::move(record)) : std::nullopt;
}

template QByteArray KeyedArchive::encode(const Column&);
template QByteArray KeyedArchive::encode(const BookCatalog&);
template QByteArray KeyedArchive::encode(const BookReadInfo&);
template QByteArray KeyedArchive::encode(const Bookmark&);
template QByteArray KeyedArchive::encode(const BookMemo&);
template std::optional<Column> KeyedArchive::decode(const QByteArray&);
template std::optional<BookCatalog> KeyedArchive::decode(const QByteArray&);
template std::optional<BookReadInfo> KeyedArchive::decode(const QByteArray&);
template std::optional<Bookmark> KeyedArchive::decode(const QByteArray&);
template std::optional<BookMemo> KeyedArchive::decode(const QByteArray&);
