/*
 * Runs the downloader against a test server with a shop and follows packages from the record
 * through the transfer and unpacking into the library. A case typically offers an item, which
 * publishes it and reads its record back, then fetches it and judges by the reason in the notice,
 * the record's status, the files on disk and the book that opens. Faults, full disks, power cuts
 * and version changes are put in between. A rule that returns is that an installed version stays
 * usable until its successor is complete.
 */
#include "books/BookPaths.h"
#include "books/DataEngine.h"
#include "core/Files.h"
#include "core/NotificationCenter.h"
#include "core/Paths.h"
#include "core/Reachability.h"
#include "samplebooks/SampleEpub.h"
#include "settings/Servers.h"
#include "standin/protocols/StoreService.h"
#include "standin/shop/Stock.h"
#include "storecore/StoreNotifications.h"
#include "storecore/database/BookRecords.h"
#include "storecore/database/Collections.h"
#include "storecore/download/BSDownloader.h"
#include "storecore/download/ItemFiles.h"
#include "storecore/protocol/StoreClient.h"
#include "storecore/shelf/Shelf.h"
#include "storecore/shelf/StoreUpdates.h"
#include "testsupport/FullDisk.h"
#include "testsupport/PowerCut.h"
#include "testsupport/TestServer.h"

#include <QRandomGenerator>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTemporaryDir>

using namespace standin;
using enum DownloadStatus;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

const QString kPackages = "/carvile/downloadlib";
const QString kMoby = "1001";

// A package that is a folder book: entries of the sample e-book with a page beside them. The
// page's bytes can be read back after installing, which tells which version is on the disk.
QByteArray lesson(const QByteArray& page)
{
    return Zip::pack(SampleEpub().list("page", "../page.html").entries()
                     << Zip::Entry{"page.html", page} << Zip::Entry{"notes.txt", "notes"});
}

class Downloader : public testing::Test {
protected:
    Downloader()
    {
        // Success and failure notices go into one list in the order they come, so a case can wait
        // for the end of a job without knowing which it will be.
        for (const QString& name : {Notifications::kDownloadFinished, Notifications::kDownloadFailed})
            NotificationCenter::observe(lifetime, name, [this](const Notification& note) { notices.append(note); });
    }

    /// Adds an item of this package to the shop, or makes it the item's next version.
    Book offer(const QString& id, const QByteArray& package)
    {
        // An item the shop already has gets a new version before its package is replaced, so
        // repeated calls with one id look like successive updates.
        server.with<StoreService>([&](StoreService& shop) {
            if (shop.item(id))
                shop.publishNewVersion(id);
            else
                shop.add({.id = id, .title = "Title"});
            // The package is captured by value, because the shop uses it for requests long after
            // offer has returned.
            shop.item(id)->pack = [package](const ShopItem&, bool) { return package; };
        });
        return lookUp(id);
    }

    // Asks the store for the item, puts the answer into the records and reads the record back, so
    // the caller gets what the database holds and not the bare reply.
    static Book lookUp(const QString& id)
    {
        BookRecords::insertBooksWithLibInfo(
            BSMsgLibInfo(answerOf<StoreReply>([&](auto done) {
                             StoreClient::call(Owner::app(), BSRequestMethodFactory::requestMethodOfLibrary(id), done);
                         }).value));
        return record(id);
    }

    static Book record(const QString& id) { return BookRecords::bookInfoByID(id).value(); }
    static DownloadStatus status(const QString& id) { return record(id).downloadStatus; }
    static qint64 partialSize(const QString& id) { return Http::partialSize(ItemFiles::of(id)->filePath()); }
    static QStringList leftovers()
    {
        return QDir(ItemFiles::downPath()).entryList(QDir::AllEntries | QDir::NoDotAndDotDot);
    }
    static QByteArray lessonPage(const QString& id)
    {
        return Files::read(ItemFiles::of(id)->folder() + "/page.html").value_or("");
    }

    /// Answers the reason of a failure, and nothing for a success.
    QString fetch(const Book& book)
    {
        // Old notices are cleared before the job starts, since the wait ends at the first notice.
        // A failure must carry a reason, as an empty answer is read as success.
        notices.clear();
        EXPECT_TRUE(downloader.download(book));
        EXPECT_TRUE(waitUntil([&] { return !notices.isEmpty(); }));
        return notices.value(0).userInfo["reason"].toString();
    }

    /// Leaves the item stopped, with about half of its package.
    void breakOff(const Book& book)
    {
        server.fail(kPackages, Fault::Broken, {.times = 1});
        // A failing ASSERT leaves this helper but not the case that called it.
        ASSERT_NE(fetch(book), "");
        ASSERT_GT(partialSize(book.bookID), 0);
    }

    TestServer server;
    BSDownloader& downloader = BSDownloader::sharedInstance();
    DataEngine& library = DataEngine::sharedInstance();
    QList<Notification> notices;
    // Declared after notices and so destroyed before it, which ends the observers while the list
    // they append to still exists.
    Lifetime lifetime;
};

TEST_F(Downloader, EveryBookOfTheShopReachesTheLibrary)
{
    const auto ids = server.with<StoreService>([](StoreService& shop) {
        QStringList all{"5001-8"};
        const auto isFreeBook = [](const ShopItem& item) {
            return item.pack && item.amount == 0 && item.typeName == ShopItem().typeName;
        };
        for (const ShopItem* item : shop.items(isFreeBook))
            all.append(item->id);
        return all;
    });
    for (const QString& id : ids) {
        EXPECT_EQ(fetch(lookUp(id)), "") << id.toStdString();
        EXPECT_EQ(status(id), Done);
        EXPECT_TRUE(library.openBook(id));
    }
    EXPECT_EQ(std::ranges::distance(library.openBook(kMoby)->getBookCatalogOriginal().sections()), 136);
    EXPECT_THAT(leftovers(), IsEmpty());
}

TEST_F(Downloader, ATrialCopyIsABookOfItsOwn)
{
    const Book paid = lookUp("3001");
    // The paid book cannot be fetched as it stands; its trial copy has its own id, the paid one
    // with @test added, and so its own record and files.
    EXPECT_NE(fetch(paid), "");
    const Book trial = Book::trialBookFromBook(paid);
    BookRecords::insertTrialBook(trial);
    EXPECT_EQ(fetch(trial), "");
    EXPECT_EQ(status("3001@test"), Done);
    EXPECT_TRUE(library.openBook("3001@test"));

    Shelf::remove(paid);
    settle();
    EXPECT_FALSE(BookRecords::isBook("3001@test"));
    EXPECT_THAT(library.getColumnsFromLocal(), IsEmpty());
}

TEST_F(Downloader, AFoldersOwnBooksAreOfferedUnderLastingIds)
{
    const QTemporaryDir folder;
    Files::write(folder.filePath("灯塔.EPUB"), SampleEpub().chapter("one", "<p>light</p>").bytes());
    Files::write(folder.filePath("notes v1.2.txt"), "第一章 开始\n你好。\n");
    Files::write(folder.filePath("photo.png"), "no book");
    // The extension in capitals and the dot inside a name must not matter; the picture is no book,
    // so two are counted.
    ASSERT_EQ(server.with<StoreService>([&](StoreService& shop) { return shop.addBooksOfFolder(folder.path()); }), 2);
    // The list is made anew from the folder, so its ids match those the shop gave out only if they
    // come out the same each time.
    for (const ShopItem& item : Stock::booksOfFolder(folder.path(), {})) {
        EXPECT_EQ(fetch(lookUp(item.id)), "");
        EXPECT_TRUE(library.openBook(item.id)) << item.title.toStdString();
    }
}

TEST_F(Downloader, AnUpdateKeepsHighlightsNotesAndThePlace)
{
    const PageLayout layout{4, Orientation::Portrait};
    const QString mark = R"(<a id="rsok:highlight;1" href="rsok:highlight;1">Call me Ishmael</a>)";
    ASSERT_EQ(fetch(lookUp("1002")), "");
    auto book = library.openBook("1002");
    const auto sectionId = [&](int index) {
        return std::ranges::next(book->getBookCatalog().sections().begin(), index)->id;
    };
    const auto firstPage = [&] {
        return QString(*Files::read(*book->pages()->getBookSectionHtmlFilePath(sectionId(0))));
    };
    // The highlight is saved as changed text in the section's HTML, so an update that only
    // replaced the files would lose it.
    ASSERT_TRUE(book->pages()->saveBookSectionHtml(sectionId(0), firstPage().replace("Call me Ishmael", mark)));
    BookMemo memo;
    memo.indexId = "rsok:highlight;1";
    memo.sectionId = sectionId(0);
    ASSERT_TRUE(book->setBookMemo(memo));
    BookReadInfo place = book->getBookReadInfo(layout);
    place.sectionId = sectionId(1);
    ASSERT_TRUE(book->saveBookReadInfo(place));

    server.with<StoreService>([](StoreService& shop) { shop.publishNewVersion("1002"); });
    Collections::collectBook("1002");
    answerOf<int>([](auto done) { StoreUpdates::updateLibrary(Owner::app(), done); });
    ASSERT_EQ(status("1002"), UpdateAvailable);
    ASSERT_EQ(fetch(record("1002")), "");

    // The object opened before the update still refers to the replaced version, so the book has to
    // be opened anew.
    EXPECT_FALSE(book->isCurrent());
    book = library.openBook("1002");
    EXPECT_THAT(firstPage().toStdString(), HasSubstr("rsok:highlight;1"));
    EXPECT_EQ(book->getBookMemoInBook().size(), 1);
    EXPECT_EQ(book->getBookReadInfo(layout).sectionId, sectionId(1));
}

TEST_F(Downloader, ABadUpdateFailsAndLeavesTheOldVersion)
{
    ASSERT_EQ(fetch(offer("lesson.1", lesson("old"))), "");
    ASSERT_EQ(
        fetch(offer("book", Stock::packageOfBook("in/SIDE.EPUB", SampleEpub().chapter("one", "<p>old</p>").bytes()))),
        "");
    const auto book = library.openBook("book");
    // Twelve packages that must not be installed: among them no zip at all, an empty one, a path
    // leading out of the folder, an error page, a listed page that is missing and books without
    // content.
    const QByteArray bad[] = {"no zip",
                              Zip::pack({}),
                              Zip::pack({{"../escaped", "x"}}),
                              Zip::pack({{"error.html", "<h1>Not found</h1>"}}),
                              Zip::pack({{"book.pdf", "%PDF"}, {"readme.txt", "read me"}}),
                              Zip::pack({{"META-INF/container.xml", ""}}),
                              Zip::pack({{"META-INF/container.xml", "<h1>Not found</h1>"}, {"page.html", "new"}}),
                              Zip::pack({SampleEpub().entries()[1], {"page.html", "new"}}),
                              Zip::pack(SampleEpub().list("page", "../page.html").entries()),
                              lesson(""),
                              Stock::packageOfBook("book.epub", "no e-book"),
                              Stock::packageOfBook("book.epub", "")};
    for (const QString id : {"lesson.1", "book"}) {
        for (const QByteArray& package : bad) {
            EXPECT_NE(fetch(offer(id, package)), "") << &package - bad;
            EXPECT_EQ(status(id), Stopped);
        }
        Book tampered = offer(id, lesson("new"));
        tampered.md5 = QString(32, 'A');
        EXPECT_EQ(fetch(tampered), "文件已损坏，请重新下载");
        downloader.discardDownload(id);
        // The old version is still installed, so giving up the download leads back to
        // UpdateAvailable; an item that was never installed goes back to None.
        EXPECT_EQ(status(id), UpdateAvailable);
    }
    settle();
    EXPECT_EQ(lessonPage("lesson.1"), "old");
    EXPECT_TRUE(book->isCurrent());
    EXPECT_THAT(leftovers(), IsEmpty());

    EXPECT_EQ(fetch(record("lesson.1")), "");
    EXPECT_EQ(lessonPage("lesson.1"), "new");
}

TEST_F(Downloader, EveryRefusalEndsTheJob)
{
    const Book book = offer("a", lesson("a"));
    EXPECT_EQ(fetch(offer("pdf", Stock::packageOfBook("book.pdf", "%PDF"))), "不支持这种文件格式");
    // However the server fails, the job must end and leave the downloader's list, since a job
    // still listed would make the next download of the same id be refused.
    for (const Fault fault : {Fault::ServerError, Fault::Refusing, Fault::Dropping, Fault::Empty, Fault::Nonsense}) {
        server.fail(kPackages, fault);
        EXPECT_NE(fetch(book), "") << int(fault);
        EXPECT_EQ(status("a"), Stopped);
        EXPECT_FALSE(downloader.downloadingJobWithLibID("a"));
    }
    server.heal();
    EXPECT_EQ(fetch({.bookID = "unknown"}), "文件不存在");
}

TEST_F(Downloader, NoPowerCutLeavesAnItemListedAsDoneWithoutItsFiles)
{
    const Book book = offer("a", lesson("page"));
    const PowerCut cut(Paths::container());
    ASSERT_EQ(fetch(book), "");

    const QString page = QDir(Paths::container()).relativeFilePath(ItemFiles::of("a")->folder() + "/page.html");
    const QTemporaryDir after;
    bool done = false;
    // Each recorded state of the container is written to a folder and its database opened there. A
    // record may say Done only if the page is complete; the opposite, a page without Done, is
    // allowed, as the item can be fetched again.
    for (const auto& remains : cut.atEveryStep()) {
        PowerCut::restore(remains, after.path());
        Database records(after.filePath("Documents/bs.db"), {}, Database::Prepare());
        done = records.value("SELECT download_status FROM books WHERE book_id = 'a'") == int(Done);
        EXPECT_TRUE(!done || remains[page] == "page");
    }
    // The last state must be Done, or the check in the loop would have proved nothing.
    EXPECT_TRUE(done);
}

TEST_F(Downloader, AnEndlessReplyIsCutOff)
{
    QTcpServer flood;
    ASSERT_TRUE(flood.listen(QHostAddress::LocalHost));
    // The reply has no Content-Length, so only closing the connection would end it. A new MiB is
    // written whenever the last has gone out, which keeps the flow endless without filling memory.
    QObject::connect(&flood, &QTcpServer::newConnection, [&] {
        QTcpSocket* socket = flood.nextPendingConnection();
        QObject::connect(socket, &QTcpSocket::bytesWritten, [socket] {
            if (socket->bytesToWrite() == 0)
                socket->write(QByteArray(1 << 20, 'x'));
        });
        socket->write("HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n");
    });
    offer("a", lesson("a"));
    // The shop has to be asked before the address is turned to the flood, which knows only this
    // one answer.
    Servers::setAddress(Server::Store, QString("http://127.0.0.1:%1").arg(flood.serverPort()));
    EXPECT_THAT(fetch({.bookID = "a", .size = 2048}).toStdString(), HasSubstr("太大"));
    EXPECT_EQ(status("a"), Stopped);
    EXPECT_EQ(partialSize("a"), 0);
}

TEST_F(Downloader, ABrokenDownloadGoesOnUnlessTheVersionHasChanged)
{
    breakOff(lookUp(kMoby));
    // Accepts -0.01 to 0.51, that is, anything up to about half of the package.
    EXPECT_NEAR(record(kMoby).progress, 0.25, 0.26);
    // The next request has to ask for the bytes from the stored size on: with 5000 stored,
    // bytes=5000-.
    const QByteArray range = "bytes=" + QByteArray::number(partialSize(kMoby)) + '-';
    EXPECT_EQ(fetch(record(kMoby)), "");
    EXPECT_EQ(server.requests(kPackages).last().header("Range"), range);

    // The partial file belongs to the first version, so joining it to the rest of the second would
    // give a broken package; the request must start from nothing.
    breakOff(offer("a", lesson("first")));
    EXPECT_EQ(fetch(offer("a", lesson("second"))), "");
    EXPECT_EQ(server.requests(kPackages).last().header("Range"), "");

    breakOff(offer("b", lesson("b")));
    downloader.discardDownload("b");
    settle();
    EXPECT_EQ(status("b"), None);
    EXPECT_THAT(leftovers(), IsEmpty());
}

TEST_F(Downloader, AFullDiskLosesNothingAndTheDownloadGoesOn)
{
    ASSERT_EQ(fetch(offer("a", lesson("old"))), "");
    QByteArray noise(4 << 20, 0);
    // Random bytes hardly compress, so this package is itself over the 2 MiB left; 4 MiB of x
    // shrink to a few KB and fill the disk only when unpacked. The fixed seed makes the same noise
    // in every run.
    QRandomGenerator(1).fillRange(reinterpret_cast<quint32*>(noise.data()), noise.size() / 4);
    // One fills the disk as it arrives, the other as it is unpacked.
    for (const QByteArray& page : {noise, QByteArray(4 << 20, 'x')}) {
        const QByteArray before = lessonPage("a");
        const Book update = offer("a", lesson(page));
        {
            const FullDisk disk(2 << 20);
            EXPECT_THAT(fetch(update).toStdString(), HasSubstr("存储空间"));
        }
        EXPECT_TRUE(lessonPage("a") == before);
        EXPECT_EQ(fetch(record("a")), "");
        EXPECT_TRUE(lessonPage("a") == page);
    }
}

TEST_F(Downloader, TwoRunAtATimeAndNoItemTwice)
{
    // Some parts of a series have the same content, and some servers one checksum for all.
    const Book a = offer("a", lesson("a")), b = offer("b", lesson("a")), c = offer("c", lesson("a"));
    // Held requests keep two jobs running, so c has to wait and a second job for a is refused.
    server.fail(kPackages, Fault::Held);
    for (const Book& book : {a, b, c})
        EXPECT_TRUE(downloader.download(book));
    EXPECT_FALSE(downloader.download({.bookID = "a"}));
    ASSERT_TRUE(server.waitForRequests(kPackages, 2));
    EXPECT_EQ(downloader.downloadingJobWithLibID("c")->state(), BSDownloadJob::State::Waiting);

    downloader.cancelJobByID("a");
    EXPECT_EQ(status("a"), Stopped);
    ASSERT_EQ(notices.size(), 1);
    // Stopping by hand gives one notice without a reason, unlike a failure.
    EXPECT_FALSE(notices[0].userInfo.contains("reason"));
    ASSERT_TRUE(server.waitForRequests(kPackages, 3));
    server.release();
    EXPECT_TRUE(waitUntil([] { return status("b") == Done && status("c") == Done; }));
    EXPECT_EQ(status("a"), Stopped);
}

TEST_F(Downloader, AVersionThatAppearsMeanwhileIsAnUpdate)
{
    const auto hearOf = [](int version) {
        const QJsonObject statistic{{"version", version}};
        BookRecords::insertBooksWithLibInfo(BSMsgLibInfo(QJsonObject{{"id", "1001"}, {"statistic", statistic}}));
    };
    server.fail(kPackages, Fault::Held);
    downloader.download(lookUp("4001"));
    // From a server that states no checksums, and by way of the jobs that wait for Wi-Fi.
    hearOf(1);
    downloader.download(record("1001"));
    // The job is put aside with version 1 and resumed when the record already says 2; what arrives
    // is thus an older version and the item must end as UpdateAvailable, not Done.
    downloader.pauseAllDownloadingJob();
    hearOf(2);
    downloader.resumeAllInteruptedJob();
    ASSERT_TRUE(server.waitForRequests(kPackages, 2));
    lookUp("4001");
    notices.clear();
    server.release();
    ASSERT_TRUE(waitUntil([&] { return notices.size() == 2; }));
    EXPECT_EQ(status("4001"), UpdateAvailable);
    EXPECT_EQ(status("1001"), UpdateAvailable);
}

TEST_F(Downloader, LeavingWiFiPausesAndReturningGoesOn)
{
    const Book lost = offer("lost", lesson("lost")), running = offer("running", lesson("running"));
    const Book removed = offer("removed", lesson("removed")), late = offer("late", lesson("late"));
    breakOff(lost);
    server.fail(kPackages, Fault::Hanging);
    downloader.download(running);
    downloader.download(removed);
    notices.clear();
    downloader.pauseAllDownloadingJob();
    downloader.pauseAllDownloadingJob();
    EXPECT_EQ(notices.size(), 1) << "screens read their records again at each";
    downloader.download(late);
    downloader.pauseAllDownloadingJob();
    EXPECT_EQ(status("running"), Stopped);
    // Removal must also take the job off the paused ones, or resuming would bring the item back.
    downloader.removeFile(removed);

    server.heal();
    downloader.resumeAllInteruptedJob();
    EXPECT_TRUE(
        waitUntil([] { return status("lost") == Done && status("running") == Done && status("late") == Done; }));
    EXPECT_EQ(status("removed"), None);

    // The paused job is for an item that has been removed; resuming on a cellular link must
    // neither revive it nor leave the list on disk.
    downloader.addInteruptedJobJob(BSDownloadLibJob::jobForBook(removed));
    Reachability::force(Reachability::Status::Cellular);
    downloader.resumeAllInteruptedJob();
    EXPECT_EQ(status("removed"), None);
    EXPECT_FALSE(QFile::exists(Paths::documents("interuptedJobs")));
}

TEST_F(Downloader, RemovingTakesOnlyTheItemsOwnFiles)
{
    const Book series = lookUp("5001");
    ASSERT_EQ(fetch(record("5001-1")), "");
    ASSERT_EQ(fetch(offer("a", lesson("a"))), "");
    BookRecords::updateDownloadStatus(UpdateAvailable, "5001-1");
    // One that is being installed at that moment.
    downloader.download(record("5001-2"));
    // The observer runs in the middle of the installation, so the series is removed while its
    // second part is still being put in place.
    NotificationCenter::observe(lifetime, "bookImported", [&] { downloader.removeFile(series); });
    ASSERT_TRUE(waitUntil([] { return status("5001-2") == None; }));

    // As folder names these ids would mean the folder of books itself or its parent, so removing
    // them could take other items' files; the book a must survive.
    for (const QString id : {"", ".", "..", "../books", "a/.."}) {
        EXPECT_FALSE(downloader.download({.bookID = id}));
        downloader.discardDownload(id);
        Shelf::remove({.bookID = id});
    }
    settle();
    EXPECT_EQ(status("5001-1"), None);
    EXPECT_EQ(status("5001-2"), None);
    EXPECT_THAT(QDir(BookPaths::getBooksDir()).entryList(QDir::Dirs | QDir::NoDotAndDotDot), ElementsAre("a"));
    EXPECT_THAT(library.getColumnsFromLocal(), IsEmpty());
}

TEST_F(Downloader, APlainJobLeavesItsFile)
{
    const auto job =
        std::make_shared<BSDownloadJob>("test.png", server.url("/carvile/pictures/sea.png"), Paths::documents("mp3"));
    // Encoding and decoding first shows that a job restored from its stored form can still be run.
    ASSERT_TRUE(downloader.addJob(BSDownloadJob::decode(job->encode())));
    ASSERT_TRUE(waitUntil([&] { return !notices.isEmpty(); }));
    EXPECT_THAT(QDir(job->storePath).entryList(QDir::Files), ElementsAre("test.png"));
}

TEST_F(Downloader, ProgressIsAnnouncedAndStoredInSteps)
{
    const auto job = BSDownloadLibJob::jobForBook(offer("a", lesson("a")));
    QList<double> announced, stored;
    NotificationCenter::observe(lifetime, Notifications::kDownloadProgressUpdate,
                                [&](const Notification& note) { announced << note.userInfo["progress"].toDouble(); });
    BSDownloadLibJob::needNotifyProgress = true;
    BookRecords::updateDownloadStatus(Downloading, "a");
    QList<double> shown;
    BSDownloadJob plain("file", {}, "folder");
    plain.progressBar = job->progressBar = [&](double progress) { shown << progress; };
    plain.setProgress(0.01);
    // Announced are 0.15, 0.30 and 0.55, each at least 0.15 beyond the last, but not 0.05 or 0.35;
    // storing is coarser and skips 0.15 as well.
    for (const double progress : {0.05, 0.15, 0.30, 0.35, 0.55}) {
        job->setProgress(progress);
        settle();
        stored << record("a").progress;
    }
    EXPECT_THAT(shown, ElementsAre(0.01));
    EXPECT_THAT(announced, ElementsAre(0.15, 0.30, 0.55));
    EXPECT_THAT(stored, ElementsAre(0, 0, 0.30, 0.30, 0.55));
}

} // namespace
