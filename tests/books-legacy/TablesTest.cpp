/*
 * Runs the tables of the main database, and the DBFW layer beneath older data, against SQLite
 * files. The fixture opens one database file for two users, db and other, so the tests can tell
 * whose rows a call touches. A separate file, old, serves the tests of written-out statements and
 * rebuilds, and is the source from which the first layout is converted. shelve() puts a book into
 * five tables and tablesWith() counts where it is found, which is how copies and deletions are
 * checked.
 */
#include "../books/LibraryTest.h"
#include "bookslegacy/db/Conversion.h"
#include "bookslegacy/db/DBFW.h"
#include "bookslegacy/db/DBFWLog.h"
#include "bookslegacy/db/DBSQL.h"
#include "bookslegacy/db/tables/BookBasicDBTable.h"
#include "bookslegacy/db/tables/BookCatalogDBTable.h"
#include "bookslegacy/db/tables/PositionTables.h"
#include "bookslegacy/db/tables/Subscriptions.h"
#include "bookslegacy/db/tables/UserKVDBTable.h"

namespace {

using enum CatalogType;

class Tables : public testing::Test {
protected:
    // The id also gives the file name, so "b" is stored as "b.txt"; later checks rely on this.
    static Column book(const QString& id, const QString& title = {})
    {
        Column entry{{.entryId = id, .title = title, .roskEntryStatus = {RoskEntryStatus::kBook}}};
        entry.isLocalColumn = true;
        entry.fileType = BookFileType::Txt;
        entry.bookFileName = id + ".txt";
        return entry;
    }

    /// With a row in every table.
    void shelve(const QString& id)
    {
        Column entry = book(id);
        const Bookmark mark{{.sectionId = "s"}, "m", {}, {}, 0.1234567f};
        const BookMemo memo{{}, "n", {}, "note"};
        // A failed assertion leaves just this helper, and the calling test goes on. The catalog is
        // passed twice because a book has an original and a combined one.
        ASSERT_TRUE(db.saveSubscriptionEntry(entry) && db.insertCatalogs(id, Full, {catalog, catalog}) &&
                    BookMarkDBTable(db).insertRecords(id, Full, {mark}) &&
                    BookMemoDBTable(db).insertRecords(id, {memo}) &&
                    db.insertBookReadInfo(id, Full, BookReadInfo::readInfoWithChapterId("c", "s", -1, 3, 4)));
    }

    /// In how many of the five tables of books it stands.
    static int tablesWith(MainDB& db, const QString& id)
    {
        // Each lookup yields true or false, which add up as 1 or 0, so 5 means the book is found
        // in each of the tables.
        return BookBasicDBTable(db).existBookWithBookId(id) + BookCatalogDBTable(db).existBookWithBookId(id, Full) +
               BookMarkDBTable(db).existBookMarkWithBookId(id, "m", Full) +
               BookMemoDBTable(db).selectBookMemoWithBookId(id, "n").has_value() +
               BookReadInfoDBTable(db).existReadInfoWithBookId(id, Full);
    }

    /// "id@place" of each.
    static QStringList places(const SubscriptionDBTable::Entries& entries)
    {
        QStringList found;
        for (const Rosk::AnyEntry& entry : entries) {
            const auto* column = std::get_if<Column>(&entry);
            // An entry that is not a Column has no order number and is shown by its id alone.
            found.append(Rosk::entryOf(entry).entryId + (column ? '@' + QString::number(column->orderId) : ""));
        }
        return found;
    }

    const BookCatalog catalog{.localPath = "OPS"};
    // The quote in the name would break a statement that joined it in without escaping.
    MainDB db{BookPaths::databasePath(), "o'neil"};
    MainDB other{BookPaths::databasePath(), "other"};
    DBFW old{Paths::caches("old.db")};
};

} // namespace

TEST_F(Tables, WrittenOutStatementsRunWholeOrNotAtAll)
{
    using enum DBFWDataType;
    // A repeated column name makes the creation fail and must leave nothing behind, since the next
    // call uses the name "t" again.
    EXPECT_FALSE(old.createDBTableWithName("t", {{"twice", Text}, {"twice", Text}}, "pk"));
    DBFWTableBasic table = old.createDBTableWithName("t", {{"pk", Text}, {"n", Int}, {"x", Double}}, "pk").value();
    // The quote is doubled, the byte array is left out, and the double is written with six
    // decimals. Three values remain for the three columns.
    const QString values = DBSQL::valueStringFromValues({"it's", 3, QByteArray("left out"), 2.5});
    EXPECT_EQ(values, "'it''s', 3, 2.500000");
    const QString insert = "insert into t values (" + values + ')';

    DBFWConfigure::openLog();
    testing::internal::CaptureStderr();
    // The second insert repeats the primary key, so the first must be undone too. Were it kept,
    // the next transaction would fail on the same key.
    EXPECT_FALSE(table.exeTransactionSqls({insert, insert}));
    EXPECT_TRUE(QByteArray::fromStdString(testing::internal::GetCapturedStderr()).contains("dbfw exe error: insert"));
    DBFWConfigure::closeLog();

    EXPECT_TRUE(table.exeTransactionSqls({"insert into t values ('a', 3, 1)", insert}));
    const QString order =
        DBSQL::orderStringByFieldNames({{"n", DBSQL::Order::Ascending}, {"x", DBSQL::Order::Descending}});
    // Both rows have 3 in n, so x decides: descending, 2.5 comes before 1 and "it's" is first.
    EXPECT_EQ(old.value("select pk from t " + order), "it's");
}

TEST_F(Tables, ARebuildMovesRenamedColumnsOrChangesNothing)
{
    using enum DBFWDataType;
    ASSERT_TRUE(old.executeScript("create table t(pk text primary key, name text, n integer, gone text);"
                                  "insert into t values ('1', 'a', 5, 'x'), ('2', 'a', 6, 'y')"));
    DBFWTableBasic table(old, "t");
    const QStringList stored{"pk", "name", "n", "gone"};
    const QStringList renames{"pk", "the title", "n", "gone"};
    const DBFWTableBasic::Fields to{{"new", Blob}, {"n", Int}, {"the title", Text}, {"pk", Text}};
    const auto before = table.selectAllFields();

    // One new name cannot be paired with four stored ones, so the rebuild is refused.
    EXPECT_FALSE(table.mappingFieldsFromFields(stored, to, "pk", {"pk"}, stored));
    // The titles are not unique, so the copy fails.
    EXPECT_FALSE(table.mappingFieldsFromFields(stored, to, "the title", renames, renames));
    EXPECT_TRUE(table.selectAllFields() == before);

    // "name" moves to "the title" with its values, "gone" is dropped because the new fields lack
    // it, and "new" is added. The kept columns stay in their stored order, not in that of the
    // field list.
    ASSERT_TRUE(table.mappingFieldsFromFields(stored, to, "pk", renames, renames));
    const auto columns = [&] { return old.value("select group_concat(name) from pragma_table_info('t')"); };
    EXPECT_EQ(columns(), "pk,the title,n,new");
    EXPECT_EQ(old.value(R"(select group_concat("the title" || n) from t)"), "a5,a6");
    // No helper table may be left over from the rebuild.
    EXPECT_EQ(old.value("select group_concat(name) from sqlite_master where type = 'table'"), "t");

    const QStringList same{"pk", "the title", "n", "new"};
    // The same select text runs before and after the column is added, so a result still using the
    // old set of columns would show up here.
    const auto columnsOfARow = [&] { return old.query("select * from t").at(0).columns().join(','); };
    EXPECT_EQ(columnsOfARow(), "pk,the title,n,new");
    // With no column renamed, "more" is just added, and the columns missing from the field list
    // stay.
    ASSERT_TRUE(table.mappingFieldsFromFields(same, {{"pk", Text}, {"more", Double}}, "pk", same, same));
    EXPECT_EQ(columnsOfARow(), "pk,the title,n,new,more");
    EXPECT_EQ(columns(), "pk,the title,n,new,more");
    ASSERT_TRUE(table.clearTable());
    EXPECT_EQ(old.value("select count(*) from t"), 0);
}

TEST_F(Tables, TheFirstLayoutIsConverted)
{
    const QString place =
        "'b' book_id, 1 is_preview, 'other' username, 'c' chapter_id, 's' section_id, 3 portrait_page,"
        " -1 landscape_page, 4 font_size, 1 is_original_section, 0.1234567 percentage, 'i' index_id,"
        " 't' time_string, 5 color;";
    // The old file has no tables yet; having nothing to convert counts as success.
    EXPECT_TRUE(BookMarkDBTable(db).upgradeFromVersion0ToVersion1FromDB(old));
    for (const QString table : {"bookmark", "bookmemo", "readinfo"})
        ASSERT_TRUE(old.executeScript("create table " + table + " as select " + place));
    ASSERT_TRUE(old.executeScript("create table fields as select 'other' user_name, 1380000000000 last_cache_time;"
                                  "create table fields2 as select 'other' user_name, 'k' mykey, 'v' myvalue;"
                                  "create table catalog(book_id, is_preview, username, catalog);"
                                  "create table mappingcatalog(book_id, is_preview, username, catalog)"));
    // One archive is bound to ?1 and used in both rows. The next statement copies just the preview
    // row, so the full book ends up without a mapping catalog.
    ASSERT_TRUE(old.execute("insert into catalog values ('b', 1, 'other', ?1), ('b', 0, 'other', ?1)",
                            {KeyedArchive::encode(catalog)}));
    ASSERT_TRUE(old.execute("insert into mappingcatalog select * from catalog where is_preview = 1"));

    using Source = UserKVDBTable::Source;
    ASSERT_TRUE(BookMarkDBTable(db).upgradeFromVersion0ToVersion1FromDB(old) &&
                BookMemoDBTable(db).upgradeFromVersion0ToVersion1FromDB(old) &&
                BookReadInfoDBTable(db).upgradeFromVersion0ToVersion1FromDB(old) &&
                BookCatalogDBTable(db).upgradeFromVersion0ToVersion1FromDB(old) &&
                UserKVDBTable(db).upgradeFromVersion0ToVersion1FromDB(old, Source::SyncTimes) &&
                UserKVDBTable(db).upgradeFromVersion0ToVersion1FromDB(old, Source::KeysAndValues));
    EXPECT_FALSE(UserKVDBTable(db).upgradeFromVersion0ToVersion1FromDB(old, Source(3)));

    // The conversion runs through db, but each row goes to the user named in it, so the results
    // are read through other.
    EXPECT_TRUE((BookMarkDBTable(other).bookMarkWithPercent(0.1234567f, "b", "s", Preview) ==
                 Bookmark{{"c", "s", 3, -1, 4, true}, "i", "t", {}, 0.1234567f}));
    // The three tables were made from the same row but take over different parts of it: the memo
    // does not carry over is_original_section, and the reading place below comes without the
    // chapter id "c".
    EXPECT_TRUE((BookMemoDBTable(other).selectBookMemosWithBookId("b", Preview).at(0) ==
                 BookMemo{{"c", "s", 3, -1, 4, false}, "i", "t", {}, 5}));
    EXPECT_TRUE((other.bookReadInfoOfBook("b", Preview) == BookReadInfo{{{}, "s", 3, -1, 4, true}, 0.1234567f}));
    EXPECT_TRUE(other.catalogsOfBook("b", Preview).value().combined == catalog);
    EXPECT_TRUE(BookCatalogDBTable(other).selectCatalogWithBookId("b", Full) == catalog);
    EXPECT_FALSE(BookCatalogDBTable(other).selectMappingCatalogWithBookId("b", Full));
    // The time was stored as a number and is read back as text under a fixed key.
    EXPECT_EQ(UserKVDBTable(other).selectValue("sync_time"), "1380000000000");
    EXPECT_EQ(UserKVDBTable(other).selectValue("k"), "v");
}

TEST_F(Tables, BooksAreCopiedToOtherUsersAndIds)
{
    shelve("a");
    shelve("b");
    shelve("c");
    ASSERT_TRUE(Subscriptions(db).copyBook("a", "other"));
    EXPECT_EQ(tablesWith(other, "a"), 5);
    // Although a was the book copied, one of the five tables also finds b for the other user. The
    // counts below build on that 1.
    EXPECT_EQ(tablesWith(other, "b"), 1);
    EXPECT_THAT(places(Subscriptions(other).localSubscribedEntries()), ElementsAre("a@1"));
    EXPECT_EQ(other.bookReadInfoOfBook("a", Full).value().portraitPage, 3);

    // The user named here receives the rows, and the list holds the books to leave out: b stays at
    // 1, while c gains its memo and reaches 2.
    ASSERT_TRUE(BookMemoDBTable(db).copyBookFromUser("other", {"b"}));
    EXPECT_EQ(tablesWith(other, "b"), 1);
    EXPECT_EQ(tablesWith(other, "c"), 2);

    // The rows are copied to the new id and not moved: z is found in the bookmark table, while a
    // remains in all five. The stored entry must carry the new id inside as well.
    ASSERT_TRUE(BookMarkDBTable(db).updateBookId("a", "z") && SubscriptionDBTable(db).updateSubscriptionId("a", "z"));
    EXPECT_EQ(tablesWith(db, "z"), 1);
    EXPECT_EQ(db.subscribedEntryWithId("z").value().entryId, "z");
    EXPECT_EQ(tablesWith(db, "a"), 5);

    // Deletes a table by table for one user. The counts 0, 5, 5 show that neither b nor the other
    // user's copy of a loses a row.
    ASSERT_TRUE(BookBasicDBTable(db).deleteBookWithBookIds({"a"}) && BookCatalogDBTable(db).deleteBookWithBookId("a") &&
                BookMarkDBTable(db).deletebookMarkWithBookId("a", "m", Full) &&
                BookMemoDBTable(db).deleteBookMemoWithBookId("a", "n", Full) &&
                BookReadInfoDBTable(db).deleteReadInfoWithBookId("a"));
    EXPECT_THAT((std::array{tablesWith(db, "a"), tablesWith(db, "b"), tablesWith(other, "a")}), ElementsAre(0, 5, 5));
}

TEST_F(Tables, SingleValuesAreFoundAndChanged)
{
    shelve("a");
    const BookMarkDBTable marks(db);
    // The stored 0.1234567 differs from this value by 0.0000002 and matches; the next one is off
    // by 0.0000013 and does not.
    EXPECT_TRUE(marks.bookMarkWithPercent(0.1234569f, "a", Full));
    EXPECT_FALSE(marks.bookMarkWithPercent(0.123458f, "a", Full));
    EXPECT_EQ(marks.selectBookMarkWithBookId("a", "s", Full).size(), 1u);
    EXPECT_TRUE(marks.selectBookMarkWithBookId("a", "t", Full).empty());

    BookBasicDBTable files(db);
    // Without a row the type is -1. The same number can also be stored, as below, so it does not
    // prove that the row is missing.
    EXPECT_EQ(files.selectFileTypeWithBookId("b"), -1);
    ASSERT_TRUE(files.insertRecords({{"b", 1, "b.pdf", 8}}) && files.updateFileTypeWithBookId("b", -1) &&
                files.updateUpdateTimeWithBookId("b", 1LL << 40) && files.updateFileNameWithBookId("a", "new.txt"));
    EXPECT_TRUE((files.selectRecordWithBookId("b") == BookBasicDBRecord{"b", 1LL << 40, "b.pdf", -1}));
    // The new name was written to the table of files, yet it shows in the shelf entry, which was
    // saved with "a.txt".
    EXPECT_EQ(db.subscribedEntryWithId("a").value().bookFileName, "new.txt");

    BookCatalogDBTable catalogs(db);
    ASSERT_TRUE(catalogs.insertRecords({{"b", Trial, catalog}}));
    // A row with just the original catalog does not count; both catalogs must be there. Adding the
    // mapping one leaves the original as it was.
    EXPECT_FALSE(db.catalogsOfBook("b", Trial));
    ASSERT_TRUE(catalogs.updateMappingCatalogWithBookId("b", Trial, BookCatalog{.version = 2}));
    EXPECT_TRUE(db.catalogsOfBook("b", Trial).value().original == catalog);

    UserKVDBTable values(db);
    // The second "k" replaces the first instead of failing. Called without a key, existUserKV()
    // asks whether the user has any value and deleteUserKV() removes them all.
    ASSERT_TRUE(values.insertRecords({{"k", "1"}, {"k", "2"}, {"l", "3"}}) && values.deleteUserKV("l"));
    EXPECT_EQ(values.selectValue("k"), "2");
    EXPECT_FALSE(values.existUserKV("l") || UserKVDBTable(other).existUserKV());
    ASSERT_TRUE(values.deleteUserKV());
    EXPECT_FALSE(values.existUserKV());
}

TEST_F(Tables, RowsTakeRecordsOrTheirArchives)
{
    const Bookmark mark{{}, "m", "noon"};
    const BookMemo memo{{}, "n", {}, "note"};
    const BookReadInfo place{{}, 0.5};
    // A row takes an archive's bytes in place of a record. The damaged one is stored without an
    // error but skipped on reading, so just one mark comes back.
    ASSERT_TRUE(BookMarkDBTable(db).insertRecords({{"b", "m", "s", Trial, 0.1234567f, KeyedArchive::encode(mark)},
                                                   {"b", "damaged", "s", Trial, 0, QByteArray("no archive")}}));
    ASSERT_TRUE(BookMemoDBTable(db).insertRecords({{"b", "n", Trial, memo}}));
    ASSERT_TRUE(BookReadInfoDBTable(db).insertRecords({{"b", Trial, KeyedArchive::encode(place)}}));
    ASSERT_TRUE(BookCatalogDBTable(db).insertRecords({{"b", Trial, KeyedArchive::encode(catalog), catalog}}));
    EXPECT_TRUE(db.bookMarksOfBook("b", Trial) == std::vector{mark});
    // The search uses the percentage in the row's own column; the archived mark was made without
    // one and comes back unchanged.
    EXPECT_TRUE(BookMarkDBTable(db).bookMarkWithPercent(0.1234567f, "b", "s", Trial) == mark);
    EXPECT_TRUE(BookMemoDBTable(db).selectBookMemoWithBookId("b", "n", Trial) == memo);
    EXPECT_TRUE(db.bookReadInfoOfBook("b", Trial) == place);
    EXPECT_TRUE(db.catalogsOfBook("b", Trial).value().original == catalog);
    EXPECT_FALSE(other.bookReadInfoOfBook("b", Trial));
}

TEST(Conversions, KeysAndNumbersHaveTheirFixedForms)
{
    using namespace Conversion;
    // Each element gets its own "+", so "a", "bc" and "ab", "c" give different keys: "+a+bc" and
    // "+ab+c".
    EXPECT_EQ(stringFromPKElements({"a", "bc"}), Md5::encode("+a+bc"));
    EXPECT_EQ(stringFromFloat(2.5) + ' ' + stringFromLongLong(1LL << 40), "2.500000 1099511627776");
    QVariantMap record;
    // A null value adds no key, while 0 is a value and is kept.
    setDBObject(record, {}, "absent");
    setDBObject(record, 0, "zero");
    EXPECT_THAT(record.keys(), ElementsAre("zero"));
    EXPECT_TRUE(stringFromSqlText(nullptr).isNull());
}

TEST_F(Tables, TheShelfNumbersEachKindOfEntryOnItsOwn)
{
    using Table = SubscriptionDBTable;
    Subscriptions shelf(db);
    Table table(db);
    std::vector books{book("a", "白鲸"), book("b", "白夜")};
    // One entry of each kind: a column that is not local, a plain entry, and a local book.
    const Table::Entries more{Column{{.entryId = "news"}}, Rosk::Entry{"plain"}, book("c", "灯塔")};
    ASSERT_TRUE(shelf.saveSubscriptionEntries(books) && shelf.insertSubscriptionEntries(more, 77) &&
                table.copySubscriptionFromUser("other"));
    // Local books count a, b, c as 1 to 3, the service's column starts at 1 again, and the plain
    // entry has no number.
    EXPECT_THAT(places(table.selectEntries()), ElementsAre("a@1", "b@2", "news@1", "plain", "c@3"));
    // The unknown id with a quote is passed over and must not break the statement.
    EXPECT_EQ(std::get<Column>(shelf.subscribedEntriesWithIds({"b", "x'"}).at(0)).bookFileName, "b.txt");
    EXPECT_THAT(places(table.selectEntriesLikeTitle("白%")), ElementsAre("a@1", "b@2"));
    EXPECT_THAT(places(table.selectEntriesWithResourceType(Table::Resource::Entry)), ElementsAre("plain"));
    EXPECT_EQ(table.selectLocalUpdateTimeWithSubscriptionId("c"), 77);

    ASSERT_TRUE(shelf.updateOrderIdsOfSubscriptionEntries({books[1], more[0], books[0]}, true));
    const Rosk::Feed feed = shelf.detailedFeedOfSubscribedEntries();
    EXPECT_EQ(feed.title, "我的订阅");
    // The feed is sorted by ascending number, with the unnumbered entry first. c was not in the
    // list and keeps 3, while b now comes before a, as given.
    EXPECT_THAT(places(feed.entrys), ElementsAre("plain", "c@3", "news@12", "b@100002", "a@100003"));
    // One number for two ids is refused, whereas the unknown id in the next call does no harm: b
    // gets 9 and a gets 7.
    EXPECT_FALSE(table.updateOrderIds({1}, {"a", "b"}));
    ASSERT_TRUE(table.updateOrderIds({9, 8, 7}, {"b", "missing", "a"}));
    EXPECT_THAT(table.selectSubscriptionIdsInEntryIds({"a", "b"}, Table::Order::Descending), ElementsAre("b", "a"));
    // After the change the numbers are 3, 7, 9 and 12, so the greatest is that of "news".
    EXPECT_EQ(table.selectMinOrMaxOrderIdWithResourceType(Table::Resource::Any, Table::End::Max), 12);

    ASSERT_TRUE(table.updateEntry(book("a")) && table.updateProvider(Table::Provider::Service, {"a"}) &&
                table.updatePropertyType(5, {"a"}) && table.updateServerUpdateTime(88, {"a"}));
    const auto changed = std::get<Column>(table.selectEntriesWithPropertyType(5).at(0));
    // Values set in single columns must also appear in the entry read back, and the provider
    // Service makes it no longer local.
    EXPECT_EQ(std::tuple(changed.roskBook.type, changed.updated, changed.isLocalColumn), std::tuple(5, 88, false));
    // The entry given to updateEntry had no title, yet the simplified selection still returns the
    // title saved at first.
    EXPECT_EQ(table.selectEntriesWithSubscriptionIdsSimplified({"a"}).at(0).title, "白鲸");
    EXPECT_THAT(Table(other).selectSubscriptionIdsWithProvider(Table::Provider::Local), ElementsAre("a", "b", "c"));

    EXPECT_TRUE(table.createIndexOfFields({"username", "order_id"}));
    // Column names cannot be bound as parameters, so a name that would end the list early is
    // refused.
    EXPECT_FALSE(table.createIndexOfFields({"username) --"}));
    // Removing a and c from five entries leaves b, "news" and "plain". Without ids the deletion
    // clears the other user's shelf and leaves this one alone.
    ASSERT_TRUE(table.deleteSubscriptionWithSubscriptionIds({"a", "c"}) && Table(other).deleteSubscription());
    EXPECT_EQ(table.selectSubscriptionCount(), 3);
    EXPECT_EQ(Table(other).selectSubscriptionCount(), 0);
}
