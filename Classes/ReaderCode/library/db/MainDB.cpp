/*
 * Keeps each user's shelf, catalogs, bookmarks, memos, reading state and last imports in one
 * SQLite database. Whole objects are archived into blob columns, and the values needed for
 * searching or sorting are stored beside them. own() stamps a condition or record with the current
 * user and ofCopy() adds the book and which copy of it is meant, so nearly all statements pass
 * through one of them. Work that spans several statements runs in a transaction. Bookmarks, memos
 * and reading state are accepted only for a book whose catalogs are already stored.
 */
#include "books/db/MainDB.h"

#include "books/model/KeyedArchive.h"
#include "core/Clock.h"

namespace {

const QString kText = "text";
const QString kInteger = "integer";
const QString kDouble = "double";
const QString kBlob = "blob";

// These four numbers are written into stored rows, so changing one would give existing rows
// another meaning.
constexpr int kLocalProvider = 1;
constexpr int kOtherProvider = 2;
constexpr int kPlainResource = 1;
constexpr int kBookResource = 2;

// A row whose archive cannot be decoded is dropped, so one damaged record does not hide the rest.
template <class Record>
std::vector<Record> decodeAll(const std::vector<Database::Row>& rows)
{
    std::vector<Record> records;
    for (const Database::Row& row : rows) {
        if (auto record = KeyedArchive::decode<Record>(row.bytes(0)))
            records.push_back(std::move(*record));
    }
    return records;
}

template <class Record>
std::optional<Record> first(std::vector<Record> records)
{
    return records.empty() ? std::nullopt : std::optional(std::move(records.front()));
}

// Both catalogs go into the same row and are written together, because their page numbers have to
// agree.
DBFWTable::Values encoded(const MainDB::Catalogs& catalogs)
{
    return {{"catalog_data", KeyedArchive::encode(catalogs.original)},
            {"mapping_catalog_data", KeyedArchive::encode(catalogs.combined)}};
}

// The prefix sets these entries apart in the general key-value table. deleteBook has to build the
// same key to find them.
QString lastImportKey(const QString& bookId)
{
    return "last_import:" + bookId;
}

} // namespace

// The callback works on the table members, so it must not run before they are constructed. The
// last list given to each table names the columns digested into pk, in that order. Changing such a
// list changes the keys: stored rows would no longer be found by their full identity, and saving
// one again would add a second row instead of replacing the first.
MainDB::MainDB(const QString& path, QString user)
    : user_(std::move(user)), database_(path, "书架", [this](Database&) { return mapTables(); }),
      userKVTable_(database_, "userinfo_table", {{"username", kText}, {"user_key", kText}, {"user_value", kText}},
                   {"username", "user_key"}),
      subscriptionTable_(database_, "subscription_table",
                         {{"subscription_id", kText},
                          {"username", kText},
                          {"order_id", kInteger},
                          {"subscription_title", kText},
                          {"local_update_time", kInteger},
                          {"server_update_time", kInteger},
                          {"provider", kInteger},
                          {"resource_type", kInteger},
                          {"property_type", kInteger},
                          {"subscription_data", kBlob}},
                         {"subscription_id", "username"}),
      bookBasicTable_(database_, "subscription_book_BookBasic_table",
                      {{"book_id", kText},
                       {"username", kText},
                       {"update_time", kInteger},
                       {"file_name", kText},
                       {"file_type", kInteger}},
                      {"book_id", "username"}),
      bookCatalogTable_(database_, "subscription_book_catalog_table",
                        {{"book_id", kText},
                         {"preview_status", kInteger},
                         {"username", kText},
                         {"catalog_data", kBlob},
                         {"mapping_catalog_data", kBlob}},
                        {"book_id", "preview_status", "username"}),
      bookMarkTable_(database_, "subscription_book_bookmark_table",
                     {{"book_id", kText},
                      {"index_id", kText},
                      {"section_id", kText},
                      {"preview_status", kInteger},
                      {"percent", kDouble},
                      {"username", kText},
                      {"bookmark_data", kBlob}},
                     {"book_id", "index_id", "preview_status", "username"}),
      bookMemoTable_(database_, "subscription_book_bookmemo_table",
                     {{"book_id", kText},
                      {"index_id", kText},
                      {"preview_status", kInteger},
                      {"username", kText},
                      {"bookmemo_data", kBlob}},
                     {"book_id", "index_id", "preview_status", "username"}),
      bookReadInfoTable_(
          database_, "subscription_book_readinfo_table",
          {{"book_id", kText}, {"preview_status", kInteger}, {"username", kText}, {"read_info_data", kBlob}},
          {"book_id", "preview_status", "username"})
{
}

// Stops at the first table that cannot be mapped and reports failure for them all.
bool MainDB::mapTables()
{
    return transaction([this] {
        return std::ranges::all_of(std::array{&userKVTable_, &subscriptionTable_, &bookBasicTable_, &bookCatalogTable_,
                                              &bookMarkTable_, &bookMemoTable_, &bookReadInfoTable_},
                                   &DBFWTable::mapTable);
    });
}

// Replaces any username already among the values, so a caller cannot reach another user's rows
// through it.
MainDB::Values MainDB::own(Values values) const
{
    values["username"] = user_;
    return values;
}

// A book can be stored both as a preview and in full. Conditions that should cover both copies use
// own() with just the book id instead.
MainDB::Values MainDB::ofCopy(const QString& bookId, CatalogType type, Values values) const
{
    values["book_id"] = bookId;
    values["preview_status"] = int(type);
    return own(std::move(values));
}

// Also changes the entry: a missing update time becomes the present, and orderId is set before the
// entry is archived so that blob and column agree.
bool MainDB::saveSubscriptionEntry(Column& entry)
{
    const qint64 now = Clock::milliseconds();
    if (entry.updated == 0)
        entry.updated = now;
    const int resourceType = entry.isBookColumn() ? kBookResource : kPlainResource;
    return transaction([&] {
        // Numbers run separately for books and other entries. If the user's highest is 7, this one
        // gets 8; saving an entry again therefore moves it to the end. max() gives one row even
        // when nothing matches, so an empty result means that the query failed.
        const auto highest = subscriptionTable_.selectRecords("max(order_id)", own({{"resource_type", resourceType}}));
        entry.orderId = highest.empty() ? 1 : int(highest.front().integer(0)) + 1;
        if (!subscriptionTable_.insertRecord(own({{"subscription_id", entry.entryId},
                                                  {"order_id", entry.orderId},
                                                  {"subscription_title", entry.title},
                                                  {"local_update_time", now},
                                                  {"server_update_time", entry.updated},
                                                  {"provider", entry.isLocalColumn ? kLocalProvider : kOtherProvider},
                                                  {"resource_type", resourceType},
                                                  {"property_type", entry.roskBook.type},
                                                  {"subscription_data", KeyedArchive::encode(entry)}})))
            return false;
        // Only books have a second row. If it cannot be written, the transaction reports failure
        // although the first insert succeeded.
        return !entry.isBookColumn() || bookBasicTable_.insertRecord(own({{"book_id", entry.entryId},
                                                                          {"update_time", 0},
                                                                          {"file_name", entry.bookFileName},
                                                                          {"file_type", int(entry.fileType)}}));
    });
}

std::vector<Column> MainDB::subscribedEntries()
{
    return entries(own(), own());
}

// The two tables name the same id differently, hence two conditions. Both hold the full identity,
// so each is looked up by key.
std::optional<Column> MainDB::subscribedEntryWithId(const QString& bookId)
{
    return first(entries(own({{"subscription_id", bookId}}), own({{"book_id", bookId}})));
}

// Reads the two tables separately and joins them in memory by book id, so the conditions must
// describe the same entries. The result follows the shelf's order.
std::vector<Column> MainDB::entries(const Values& shelfCondition, const Values& bookCondition)
{
    const auto shelf = subscriptionTable_.selectRecords(
        "subscription_id, subscription_data, server_update_time, order_id, provider", shelfCondition, "order_id");
    QHash<QString, std::pair<QString, BookFileType>> files;
    for (const Database::Row& row : bookBasicTable_.selectRecords("book_id, file_name, file_type", bookCondition))
        files.insert(row.text(0), {row.text(1), BookFileType(row.integer(2))});

    std::vector<Column> entries;
    entries.reserve(shelf.size());
    for (const Database::Row& row : shelf) {
        auto entry = KeyedArchive::decode<Column>(row.bytes(1));
        if (!entry)
            continue;
        // The columns take precedence over what the archive says about the same fields.
        entry->entryId = row.text(0);
        entry->updated = row.integer(2);
        entry->orderId = int(row.integer(3));
        entry->isLocalColumn = row.integer(4) == kLocalProvider;
        // An entry without a row in the book table, such as one that is not a book, gets an empty
        // file name.
        std::tie(entry->bookFileName, entry->fileType) = files.value(entry->entryId);
        entries.push_back(std::move(*entry));
    }
    return entries;
}

bool MainDB::insertCatalogs(const QString& bookId, CatalogType type, const Catalogs& catalogs)
{
    return bookCatalogTable_.insertRecord(ofCopy(bookId, type, encoded(catalogs)));
}

// Fails if the copy has no row yet, whereas insertCatalogs creates or replaces it.
bool MainDB::updateCatalogs(const QString& bookId, CatalogType type, const Catalogs& catalogs)
{
    return bookCatalogTable_.updateRecords(encoded(catalogs), ofCopy(bookId, type));
}

std::optional<MainDB::Catalogs> MainDB::catalogsOfBook(const QString& bookId, CatalogType type)
{
    const auto row = first(bookCatalogTable_.selectRecords("catalog_data, mapping_catalog_data", ofCopy(bookId, type)));
    if (!row)
        return std::nullopt;
    auto original = KeyedArchive::decode<BookCatalog>(row->bytes(0));
    auto combined = KeyedArchive::decode<BookCatalog>(row->bytes(1));
    // One catalog is of no use without the other, so a single unreadable one makes the whole
    // result empty.
    if (!original || !combined)
        return std::nullopt;
    return Catalogs{std::move(*original), std::move(*combined)};
}

// Leaves out own() on purpose of the question: it needs the rows of all users for this copy, then
// looks for a name other than the current one.
bool MainDB::otherUserHasBook(const QString& bookId, CatalogType type)
{
    return std::ranges::any_of(
        bookCatalogTable_.selectRecords("username", {{"book_id", bookId}, {"preview_status", int(type)}}),
        [this](const Database::Row& row) { return row.text(0) != user_; });
}

// The check and the insert share a transaction, so that the book cannot disappear between them.
// The check names no copy, so the catalogs of either one are enough. The record must already carry
// its user and book, as ofCopy() provides.
bool MainDB::insertIfBookExists(DBFWTable& table, const QString& bookId, const Values& record)
{
    return transaction([&] {
        return !bookCatalogTable_.selectRecords("pk", own({{"book_id", bookId}})).empty() && table.insertRecord(record);
    });
}

// The identity has no part beyond the copy and the user, so each save replaces the previous
// reading state.
bool MainDB::insertBookReadInfo(const QString& bookId, CatalogType type, const BookReadInfo& info)
{
    return insertIfBookExists(bookReadInfoTable_, bookId,
                              ofCopy(bookId, type, {{"read_info_data", KeyedArchive::encode(info)}}));
}

std::optional<BookReadInfo> MainDB::bookReadInfoOfBook(const QString& bookId, CatalogType type)
{
    return first(decodeAll<BookReadInfo>(bookReadInfoTable_.selectRecords("read_info_data", ofCopy(bookId, type))));
}

// A bookmark with the same indexId in the same copy is replaced.
bool MainDB::insertBookMark(const QString& bookId, CatalogType type, const Bookmark& bookmark)
{
    return insertIfBookExists(bookMarkTable_, bookId,
                              ofCopy(bookId, type,
                                     {{"index_id", bookmark.indexId},
                                      {"section_id", bookmark.sectionId},
                                      {"percent", storedPercent(bookmark.percent)},
                                      {"bookmark_data", KeyedArchive::encode(bookmark)}}));
}

// Rows come in rowid order. Replacing a bookmark gives it a new rowid, so one that was saved again
// comes last.
std::vector<Bookmark> MainDB::bookMarksOfBook(const QString& bookId, CatalogType type)
{
    return decodeAll<Bookmark>(bookMarkTable_.selectRecords("bookmark_data", ofCopy(bookId, type)));
}

// Names no copy, so the bookmark goes from the preview and the full book alike.
bool MainDB::deleteBookMarkWithId(const QString& bookId, const QString& indexId)
{
    return bookMarkTable_.deleteRecords(own({{"book_id", bookId}, {"index_id", indexId}}));
}

// Memos are stored under the full copy only, and the other memo methods look for them there.
bool MainDB::insertBookMemo(const QString& bookId, const BookMemo& memo)
{
    return insertIfBookExists(
        bookMemoTable_, bookId,
        ofCopy(bookId, CatalogType::Full, {{"index_id", memo.indexId}, {"bookmemo_data", KeyedArchive::encode(memo)}}));
}

std::vector<BookMemo> MainDB::bookMemosOfBook(const QString& bookId)
{
    return decodeAll<BookMemo>(bookMemoTable_.selectRecords("bookmemo_data", ofCopy(bookId, CatalogType::Full)));
}

bool MainDB::existBookMemoWithId(const QString& bookId, const QString& indexId)
{
    return !bookMemoTable_.selectRecords("pk", ofCopy(bookId, CatalogType::Full, {{"index_id", indexId}})).empty();
}

bool MainDB::deleteBookMemoWithId(const QString& bookId, const QString& indexId)
{
    return bookMemoTable_.deleteRecords(ofCopy(bookId, CatalogType::Full, {{"index_id", indexId}}));
}

bool MainDB::setLastImport(const QString& bookId, const QString& name)
{
    return userKVTable_.insertRecord(own({{"user_key", lastImportKey(bookId)}, {"user_value", name}}));
}

// Nothing means that the query failed, an empty string that no import is recorded. That is why
// this uses trySelectRecords, as selectRecords would merge the two cases.
std::optional<QString> MainDB::lastImport(const QString& bookId)
{
    const auto rows = userKVTable_.trySelectRecords("user_value", own({{"user_key", lastImportKey(bookId)}}));
    if (!rows)
        return std::nullopt;
    return rows->empty() ? QString() : rows->front().text(0);
}

// Removes the current user's rows for both copies and leaves those of other users. The shelf and
// the key-value table are handled apart because they have no book_id column. The first failure
// stops the rest and is reported to the transaction.
bool MainDB::deleteBook(const QString& bookId)
{
    return transaction([&] {
        return subscriptionTable_.deleteRecords(own({{"subscription_id", bookId}})) &&
               userKVTable_.deleteRecords(own({{"user_key", lastImportKey(bookId)}})) &&
               std::ranges::all_of(std::array{&bookBasicTable_, &bookCatalogTable_, &bookMarkTable_, &bookMemoTable_,
                                              &bookReadInfoTable_},
                                   [&](DBFWTable* table) { return table->deleteRecords(own({{"book_id", bookId}})); });
    });
}
