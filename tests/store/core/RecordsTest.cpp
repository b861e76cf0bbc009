/*
 * Checks what the local database keeps about books, series and collections, and the shelf that is
 * put together from them. The helpers build an entry as the server would send it and pass it
 * through BSMsgLibInfo into the records; the tests then store it again with changes and read back
 * what survived. Tests count whole tables and reuse ids such as "1", so each needs an empty
 * database at its start.
 */
#include "core/Json.h"
#include "core/NotificationCenter.h"
#include "core/Paths.h"
#include "database/BSDatabase.h"
#include "storecore/StoreNotifications.h"
#include "storecore/database/BookRecords.h"
#include "storecore/database/Collections.h"
#include "storecore/shelf/Shelf.h"
#include "storecoreready/RecordQueries.h"
#include "testsupport/Waiting.h"

using namespace BookRecords;
using enum DownloadStatus;
using testing::ElementsAre;

namespace {

// An entry counts as a series exactly when it has parts, so is_serial always agrees with the list.
QJsonObject item(const QString& id, int version = 1, QJsonObject meta = {}, const QJsonArray& parts = {})
{
    meta["is_serial"] = !parts.isEmpty();
    return {{"id", id}, {"meta", meta}, {"statistic", QJsonObject{{"version", version}}}, {"serial", parts}};
}

void store(const QJsonObject& json)
{
    insertBooksWithLibInfo(BSMsgLibInfo(json));
}

int rowsOf(const QString& table)
{
    return database().value("SELECT count(*) FROM " + table).toInt();
}

QStringList shelfIds()
{
    QStringList ids;
    for (const Shelf::Item& item : Shelf::items())
        ids.append(item.book.bookID);
    return ids;
}

TEST(BookRecords, OnlyWhatIsDownloadedGetsAnUpdate)
{
    for (const auto& [before, after] :
         {std::pair(None, None), std::pair(Downloading, Downloading), std::pair(Stopped, Stopped),
          std::pair(Done, UpdateAvailable), std::pair(UpdateAvailable, UpdateAvailable)}) {
        // One id for each status, so that the rounds do not share a row.
        const QString id = QString::number(int(before));
        store(item(id));
        updateDownload(before, 0.4, id);
        // The same version again must change neither the status nor the progress. A finished book
        // reads 1 although 0.4 was stored.
        store(item(id));
        EXPECT_EQ(downloadStatusOfBook(id), before);
        EXPECT_EQ(bookInfoByID(id)->progress, before == Done ? 1 : 0.4);
        store({{"id", id}});
        EXPECT_EQ(downloadStatusOfBook(id), before) << "an entry without a version is no news of one";
        store(item(id, 2));
        EXPECT_EQ(downloadStatusOfBook(id), after);
        // The new version is recorded in every case, even where the status stays as it was.
        EXPECT_EQ(bookInfoByName(id + ".epub")->version, 2);
    }
    // An unknown book has no status at all, which is different from None.
    EXPECT_EQ(downloadStatusOfBook("unknown"), std::nullopt);
}

TEST(BookRecords, APurchaseIsStoredWithWhateverElseHasChanged)
{
    store(item("1", 1, {{"amount", "6"}, {"coverHref", "old"}}));
    QJsonObject bought = item("1", 1, {{"amount", "6"}, {"coverHref", "new"}});
    // Copied before "bought" is added, so this entry says nothing about a purchase. Storing it
    // last must not undo the purchase; only setBookNotBought does.
    const QJsonObject silent = bought;
    bought["bought"] = true;
    store(bought);
    store(silent);
    EXPECT_EQ(bookInfoByID("1")->coverFileURL, "new");
    EXPECT_FALSE(bookInfoByID("1")->needsPayment());
    setBookNotBought("1");
    EXPECT_TRUE(bookInfoByID("1")->needsPayment());
}

TEST(BookRecords, AFileFromBeforeThereWerePricesIsTakenOver)
{
    // The table is written through a separate connection before the records are first used, so
    // that they find an old file without a price column. The row must keep its status, and 3 still
    // has to read as Done.
    ASSERT_TRUE(Database(Paths::documents("bs.db"), {}, Database::Prepare()).executeScript(R"(
        CREATE TABLE books (id INTEGER PRIMARY KEY, book_id, father_id, title, abstract, domain, provider, update_time,
            create_time, version, download_status, download_progress, file_path, file_md5, size, count, size_name,
            size_content, cover_path);
        INSERT INTO books (book_id, version, download_status) VALUES ('1', 1, 3))"));
    store(item("1", 1, {{"amount", "6"}}));
    EXPECT_EQ(bookInfoByID("1").value().price, "6");
    EXPECT_EQ(downloadStatusOfBook("1"), Done);
}

TEST(BookRecords, ASeriesAnswersForItsParts)
{
    // As from a link.
    store(item("b"));
    // Part b exists already and is taken into the series. The series itself and the empty id are
    // skipped as parts, and storing b alone later does not take it out again.
    store(item("s", 1, {}, {item("a"), item("b"), item("c"), item("s"), item("")}));
    store(item("other"));
    store(item("b"));
    const auto is = [](const QString& id) { return testing::Field(&Book::bookID, id); };
    EXPECT_THAT(subBooksOfBook("s"), ElementsAre(is("a"), is("b"), is("c")));
    EXPECT_EQ(queryFatherBookID("b"), "s");
    EXPECT_EQ(progressOfBook("s"), 1);

    updateDownload(Stopped, 0.5, "a");
    updateDownload(Downloading, 0, "b");
    // The mean of the parts with a download: (0.5 + 0) / 2. Part c has none and is left out.
    EXPECT_EQ(progressOfBook("s"), 0.25);
    // The value passed in replaces the stored 0 of b: (0.5 + 0.25) / 2 = 0.375.
    EXPECT_EQ(progressedOfBooks({{"b", 0.25}})["s"].average(), 0.375);

    EXPECT_FALSE(idsWithUpdate().contains("s"));
    updateDownloadStatus(UpdateAvailable, "c");
    updateDownloadStatus(UpdateAvailable, "other");
    EXPECT_TRUE(idsWithUpdate().contains("s"));
    EXPECT_EQ(getCountOfUpdatedLibs(), 1);

    // No book has this id, so nothing may go. Removing the series then takes s, a and c, while b
    // stays because it was collected, and "other" because it is no part.
    deleteBook("-1");
    Collections::collectBook("b");
    Shelf::remove(*bookInfoByID("s"));
    EXPECT_EQ(rowsOf("books"), 2);
    EXPECT_EQ(bookInfoByID("b")->downloadStatus, Downloading) << "it stands on the shelf by itself";
}

TEST(BookRecords, NoRowForAnIdThatCannotNameAFile)
{
    // Path parts, reserved names and an id longer than the 255 bytes that common file systems
    // allow for a name. None may leave a row in either table.
    for (const QString& id : QStringList{"", ".", "..", "../x", "a/b", "-1", "trial", ".work", QString(300, 'x')}) {
        Collections::collectBookwithLibInfo(BSMsgLibInfo(item(id)));
        EXPECT_EQ(rowsOf("books") + rowsOf("collections"), 0) << id.toStdString();
    }
}

TEST(BookRecords, ANewStartKeepsEverythingAndStopsOldDownloads)
{
    BSDatabase& file = BSDatabase::sharedInstance();
    file.connection().execute("INSERT INTO books (book_id, father_id, download_status) VALUES ('1', '-1', 1)");
    file.storeBookDataWithKey("page", "1");
    file.storeBookDataWithKey("page", "2");
    // After this the next query has to open the file again, as a new start of the program would.
    file.connection().close();

    EXPECT_EQ(downloadStatusOfBook("1"), Stopped);
    EXPECT_EQ(rowsOf("users"), 1);
    EXPECT_EQ(file.getBookValueWithKey("page"), "2");
    EXPECT_EQ(file.getBookValueWithKey("other"), "");
}

TEST(Shelf, RecommendationsHoldAPlaceUntilTheirItemIsCollected)
{
    // Entries 1, 2 and the one without a bookId get a place. Type 32 and the bare 5 are passed
    // over, the second 1 is a duplicate, and 4 is excluded by the argument below.
    const QJsonArray entries = Json::parse(R"([{"bookId": "1"}, {"bookId": "2", "appInfo": {"type": 31, "list": ""}},
        {"bookId": "3", "appInfo": {"type": 32}}, {"appInfo": {"type": 37, "list": 42}}, {"bookId": "1"},
        {"bookId": "4"}, 5])")
                                   .toArray();
    EXPECT_FALSE(Shelf::hasRecommendations());
    Shelf::takeRecommendations(entries, {"4"});
    // Taking the same list twice must not double the places.
    Shelf::takeRecommendations(entries, {"4"});
    EXPECT_TRUE(Shelf::hasRecommendations());
    EXPECT_THAT(shelfIds(), ElementsAre("0_1", "0_2", "37_42"));

    int changes = 0;
    NotificationCenter::observe(Owner::app(), Notifications::kBookCollectionChanged, [&] { ++changes; });
    Collections::collectBookwithLibInfo(BSMsgLibInfo(item("2")));
    Collections::collectBook("2");
    // Collecting a book that is already there is not announced again.
    EXPECT_EQ(changes, 1);
    // The real book takes the place of 0_2 but stands at the end; as a subscription it moves to
    // the front.
    EXPECT_THAT(shelfIds(), ElementsAre("0_1", "37_42", "2"));

    Collections::collectBook("2", Collections::kSubscriptions);
    EXPECT_THAT(shelfIds(), ElementsAre("2", "0_1", "37_42"));
    Shelf::remove(*bookInfoByID("2"));
    // Removing the book does not bring its recommendation back.
    EXPECT_THAT(shelfIds(), ElementsAre("0_1", "37_42"));
    EXPECT_EQ(rowsOf("collections"), 2);

    // collectBook gets only an id, so the details of the book are stored first.
    insertBooksWithLibInfo(BSMsgLibInfo(item("1")));
    Collections::collectBook("1", Collections::kSubscriptions);
    EXPECT_THAT(shelfIds(), ElementsAre("1", "37_42"));
}

} // namespace
