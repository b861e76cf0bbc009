/*
 * Keeps the home feed, books, collections and saved key-value pairs in one SQLite file, whose
 * tables and columns prepare brings up to date. The index_data table holds the feed's items, while
 * index_days notes for a date whether it is only partly there and which daily sentence leads it.
 * getMostRecentlyIndexItem joins the two to pick the header's sentence, and the list queries call
 * it to leave that sentence out. The other methods are mostly single statements on the shared
 * database_.
 */
#include "database/BSDatabase.h"

#include "core/Clock.h"
#include "core/Paths.h"

namespace {

// IF NOT EXISTS leaves a table that is already there as it is, so a column added here reaches
// existing files only if addLaterColumns lists it too.
const char kSchema[] = R"(
    CREATE TABLE IF NOT EXISTS index_data (
        id INTEGER PRIMARY KEY AUTOINCREMENT, item_id TEXT, item_type INTEGER, item_type_name TEXT, date TEXT,
        en_desc TEXT, cn_desc TEXT, img_url TEXT, target_url TEXT, ad_url TEXT, data_size TEXT, display_name TEXT,
        is_viewed INTEGER, version INTEGER, injectJS INTEGER, info_time TEXT DEFAULT '1');
    CREATE INDEX IF NOT EXISTS index_data_item ON index_data (item_id);
    CREATE INDEX IF NOT EXISTS index_data_date ON index_data (date);
    CREATE TABLE IF NOT EXISTS index_days (date TEXT PRIMARY KEY, is_partial INTEGER, sentence_id TEXT);

    CREATE TABLE IF NOT EXISTS books (
        id INTEGER PRIMARY KEY AUTOINCREMENT, book_id TEXT, father_id TEXT, title TEXT, abstract TEXT, domain TEXT,
        provider TEXT, update_time TEXT, create_time TEXT, version INTEGER, download_status INTEGER,
        download_progress FLOAT, file_path TEXT, file_md5 TEXT, size FLOAT, count INTEGER, size_name TEXT,
        size_content TEXT, cover_path TEXT, price TEXT DEFAULT '', is_bought INTEGER DEFAULT 0, press TEXT DEFAULT '');
    CREATE INDEX IF NOT EXISTS books_book ON books (book_id);
    CREATE INDEX IF NOT EXISTS books_father ON books (father_id);
    CREATE INDEX IF NOT EXISTS books_status ON books (download_status);
    CREATE TABLE IF NOT EXISTS users (id INTEGER PRIMARY KEY AUTOINCREMENT, name TEXT, cookie TEXT);
    CREATE TABLE IF NOT EXISTS collections (
        id INTEGER PRIMARY KEY AUTOINCREMENT, user_id INTEGER, book_id TEXT, time TEXT, sync_status INTEGER);
    CREATE INDEX IF NOT EXISTS collections_book ON collections (user_id, book_id);
    CREATE TABLE IF NOT EXISTS cloud_book (id INTEGER PRIMARY KEY AUTOINCREMENT, key TEXT, value TEXT);
)";

/// Files of earlier versions lack these.
bool addLaterColumns(Database& database)
{
    const std::tuple<QString, QString, QString> columns[] = {
        {"books", "price", "TEXT DEFAULT ''"},           {"books", "is_bought", "INTEGER DEFAULT 0"},
        {"books", "press", "TEXT DEFAULT ''"},           {"index_data", "info_time", "TEXT DEFAULT '1'"},
        {"index_data", "version", "INTEGER DEFAULT -1"}, {"index_data", "injectJS", "INTEGER DEFAULT 0"},
        {"index_data", "ad_url", "TEXT DEFAULT ''"}};
    return std::ranges::all_of(columns, [&](const auto& column) {
        const auto& [table, name, type] = column;
        return database.value("SELECT 1 FROM pragma_table_info(?) WHERE name = ?", {table, name}).isValid() ||
               database.execute(QString("ALTER TABLE %1 ADD %2 %3").arg(table, name, type));
    });
}

/// A file that has everything is not written to, so that it opens on a full disk too.
bool prepare(Database& database)
{
    // The steps share a transaction and stop at the first that fails, so that a file is not left
    // with part of its columns. The user row is added only when no 'default' exists, which keeps
    // repeated openings from piling up copies.
    return database.transaction([&] {
        return database.executeScript(kSchema) && addLaterColumns(database) &&
               (database.value("SELECT 1 FROM users WHERE name = 'default'").isValid() ||
                database.execute("INSERT INTO users (name, cookie) VALUES ('default', 'nil')"));
    });
}

IndexDataItem itemOf(const Database::Row& row)
{
    return {.item_id = row.text("item_id"),
            .date = row.text("date"),
            .type = static_cast<IndexDataItem::Type>(row.integer("item_type")),
            .type_name = row.text("item_type_name"),
            .en_desc = row.text("en_desc"),
            .cn_desc = row.text("cn_desc"),
            .img_url = row.text("img_url"),
            .target_url = row.text("target_url"),
            .ad_url = row.text("ad_url"),
            .data_size = row.text("data_size"),
            .display_name = row.text("display_name"),
            .info_time = row.text("info_time"),
            .version = static_cast<int>(row.integer("version")),
            .injectJS = row.integer("injectJS") > 0,
            .isViewed = row.integer("is_viewed") != 0};
}

// The values in the order of the placeholders of both statements that use them. The id comes last
// because the UPDATE needs it in its WHERE clause; the INSERT appends is_viewed after it. A new
// column has to be placed at the same position here and in both statements.
QVariantList contentAndId(const IndexDataItem& item)
{
    return {static_cast<int>(item.type),
            item.type_name,
            item.date,
            item.en_desc,
            item.cn_desc,
            item.img_url,
            item.target_url,
            item.ad_url,
            item.data_size,
            item.display_name,
            item.info_time,
            item.version,
            item.injectJS,
            item.item_id};
}

} // namespace

BSDatabase& BSDatabase::sharedInstance()
{
    static BSDatabase shared;
    return shared;
}

BSDatabase::BSDatabase() : database_(Paths::documents("bs.db"), "首页内容和书架", prepare) {}

bool BSDatabase::transaction(const std::function<void()>& work)
{
    return database_.transaction([&] {
        work();
        return true;
    });
}

bool BSDatabase::storeBookDataWithKey(const QString& key, const QString& value)
{
    return transaction([&] {
        // The key column has no unique constraint, so ON CONFLICT cannot be used: the row is
        // updated first and inserted only when the update touched none. The transaction keeps the
        // two steps together.
        if (database_.update("UPDATE cloud_book SET value = ? WHERE key = ?", {value, key}) == 0)
            database_.execute("INSERT INTO cloud_book (key, value) VALUES (?, ?)", {key, value});
    });
}

QString BSDatabase::getBookValueWithKey(const QString& key)
{
    return database_.value("SELECT value FROM cloud_book WHERE key = ?", {key}).toString();
}

bool BSDatabase::isItemExist(const QString& itemId)
{
    // The selected 1 makes the value valid when a row exists, whatever the row holds; without a
    // row it is invalid.
    return database_.value("SELECT 1 FROM index_data WHERE item_id = ?", {itemId}).isValid();
}

QString BSDatabase::dateOfItem(const QString& itemId)
{
    return database_.value("SELECT date FROM index_data WHERE item_id = ?", {itemId}).toString();
}

bool BSDatabase::insertIndexDataItem(const IndexDataItem& item)
{
    // Nothing in the table makes item_id unique, so inserting a stored id again adds a second row.
    // The statement has fifteen placeholders: fourteen values from contentAndId, then is_viewed.
    return database_.execute(
        "INSERT INTO index_data (item_type, item_type_name, date, en_desc, cn_desc, img_url, target_url, ad_url, "
        "data_size, display_name, info_time, version, injectJS, item_id, is_viewed) "
        "VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)",
        contentAndId(item) << item.isViewed);
}

bool BSDatabase::updateIndexDataItem(const IndexDataItem& item)
{
    return database_.execute(
        "UPDATE index_data SET item_type = ?, item_type_name = ?, date = ?, en_desc = ?, cn_desc = ?, img_url = ?, "
        "target_url = ?, ad_url = ?, data_size = ?, display_name = ?, info_time = ?, version = ?, injectJS = ? "
        "WHERE item_id = ?",
        contentAndId(item));
}

bool BSDatabase::deleteIndexDataItem(const QString& itemId)
{
    return database_.execute("DELETE FROM index_data WHERE item_id = ?", {itemId});
}

bool BSDatabase::updateItemToViewed(const QString& itemId)
{
    return database_.execute("UPDATE index_data SET is_viewed = 1 WHERE item_id = ?", {itemId});
}

bool BSDatabase::clearAllIndexData()
{
    // Both tables go together, so that no note about a day outlives the items it describes.
    return transaction([&] { database_.executeScript("DELETE FROM index_data; DELETE FROM index_days"); });
}

std::optional<IndexDataItem> BSDatabase::getMostRecentlyIndexItem()
{
    // The LEFT JOIN keeps sentences whose day has no row in index_days. Within the newest date the
    // one named by sentence_id comes first, then the latest info_time, then the lowest id. IS is
    // used rather than = because it gives 0, not NULL, when sentence_id is NULL. If a day has "a"
    // and "b" and sentence_id is "b", "b" wins even with an earlier info_time.
    const auto rows =
        database_.query("SELECT item.* FROM index_data item LEFT JOIN index_days day USING (date) WHERE item_type = 0 "
                        "ORDER BY date DESC, item_id IS sentence_id DESC, info_time DESC, id LIMIT 1");
    return rows.empty() ? std::nullopt : std::optional(itemOf(rows.front()));
}

QList<IndexDataItem> BSDatabase::queryIndexItemsAtDate(const QString& date)
{
    // The bound is exclusive and relies on the order of the enum: below App (8) the slides
    // SecondFrame (6) and ThirdFrame (7) are included, below ClearById (5) only types 0 to 4 are.
    const bool today = date == Clock::today().toString(Qt::ISODate);
    return itemsOfDay(date, today ? IndexDataItem::Type::App : IndexDataItem::Type::ClearById);
}

QList<IndexDataItem> BSDatabase::queryIndexItemsWithoutAdsAtDate(const QString& date)
{
    return itemsOfDay(date, IndexDataItem::Type::ClearById);
}

QList<IndexDataItem> BSDatabase::itemsOfDay(const QString& date, IndexDataItem::Type below)
{
    return itemsBelowHeader(database_.query("SELECT * FROM index_data WHERE date = ? AND item_type < ? ORDER BY id",
                                            {date, static_cast<int>(below)}));
}

QList<IndexDataItem> BSDatabase::queryIndexItems()
{
    return itemsBelowHeader(database_.query("SELECT * FROM index_data ORDER BY id"));
}

QList<IndexDataItem> BSDatabase::itemsBelowHeader(const std::vector<Database::Row>& rows)
{
    // Asked for once, before the loop, over all days and not just those in rows. The comparison is
    // by item_id, so every row with that id is left out; without a daily sentence nothing is.
    const auto inHeader = getMostRecentlyIndexItem();
    QList<IndexDataItem> items;
    for (const Database::Row& row : rows) {
        if (!inHeader || row.text("item_id") != inHeader->item_id)
            items.append(itemOf(row));
    }
    return items;
}

QString BSDatabase::getMostRecentlyDataTime()
{
    // Dates are text in the form yyyy-MM-dd, for which alphabetical order is also the order of
    // time. On an empty table max gives NULL, which becomes an empty string.
    return database_.value("SELECT max(date) FROM index_data").toString();
}

QString BSDatabase::getOldestDataTime()
{
    return database_.value("SELECT min(date) FROM index_data").toString();
}

bool BSDatabase::isDataExists(const QString& date)
{
    return database_.value("SELECT 1 FROM index_data WHERE date = ?", {date}).isValid();
}

bool BSDatabase::noteWholeDay(const QString& date, const QString& sentenceId)
{
    // An empty sentenceId becomes NULL, and on a conflict ifnull then keeps the sentence noted
    // before. Noting "s1" and then "" leaves "s1"; noting "s2" after that replaces it. The
    // numbered parameters let ?2 be used twice with one bound value.
    return database_.execute(
        "INSERT INTO index_days (date, is_partial, sentence_id) VALUES (?1, 0, nullif(?2, '')) "
        "ON CONFLICT DO UPDATE SET is_partial = 0, sentence_id = ifnull(nullif(?2, ''), sentence_id)",
        {date, sentenceId});
}

bool BSDatabase::notePartialDay(const QString& date)
{
    // REPLACE discards the old row whole, so a sentence_id noted for the day is lost and its
    // sentences are ranked by info_time again.
    return database_.execute("INSERT OR REPLACE INTO index_days (date, is_partial) VALUES (?, 1)", {date});
}

bool BSDatabase::holdsWholeDay(const QString& date)
{
    // A day with items but no row in index_days counts as whole, since the missing value reads as
    // false. A row without items does not suffice.
    return isDataExists(date) && !database_.value("SELECT is_partial FROM index_days WHERE date = ?", {date}).toBool();
}
