/*
 * Plays long stories across the whole app with the real reader: finding, buying, reading, updating
 * and deleting a book, and the actions the reader offers for the book it shows. State is carried
 * on purpose from one step to the next, even over a restart of the app, so steps cannot be
 * reordered or dropped alone. Results are read from the page itself, from the files and from the
 * local event log.
 */
#include "StorePagesTest.h"
#include "books/DataEngine.h"
#include "core/Http.h"
#include "core/Paths.h"
#include "database/KLDatabase.h"
#include "kit/Routes.h"
#include "storecore/download/BSDownloader.h"
#include "storecore/download/ItemFiles.h"
#include "testapp/LoggedEvents.h"
#include "testreader/Reading.h"

using namespace person;
using enum DownloadStatus;

namespace {

class Journey : public StorePagesTest {
protected:
    /// With the real reader.
    void SetUp() override { launch(); }

    // Joins the texts of all highlighted elements with commas, so the result equals a word only if
    // that word is the sole highlight, in one piece.
    static QString highlighted()
    {
        return reading::askPage(
                   "Array.from(document.querySelectorAll('[data-highlight]'), one => one.textContent).join()")
            .toString();
    }
    // Opens the book to count its sections, so it must be installed.
    static int chapters(const QString& id)
    {
        return int(
            std::ranges::distance(DataEngine::sharedInstance().openBook(id)->getBookCatalogOriginal().sections()));
    }
    /// Those of `events` that are waiting to be sent, in their order of arrival.
    static QStringList logged(const QStringList& events)
    {
        // Lets pending work finish first, or the latest events might not be in the database yet.
        settle();
        QStringList found;
        for (const auto& log : KLDatabase(Paths::documents("logs.db")).logs()) {
            for (const QVariant& value : log.content.toVariantMap()) {
                if (events.contains(value.toString()))
                    found.append(value.toString());
            }
        }
        return found;
    }
    // Each Escape is given time to take effect before the next look at the top screen, so none is
    // sent to a screen that is already closing.
    void backToShelf()
    {
        while (&top() != top().navigationController()->root()) {
            press(Qt::Key_Escape);
            waitForRest();
        }
    }
};

TEST_F(Journey, ABookIsFoundBoughtReadUpdatedAndDeleted)
{
    const QString id = "1003";
    const ItemFiles files = *ItemFiles::of(id);
    // Uploads have to fail so that the events stay in the local database, where they are read
    // later.
    server.fail(kEventUploads, standin::Fault::ServerError);
    logIn();
    tap("云图书");
    waitFor("唐诗三百首");
    tap("去书城");
    tap("搜索");
    waitFor("大家都在找");
    waitForRest();
    type("Queequeg");
    press(Qt::Key_Return);
    tap("2.00");
    // The price stands on the result and on the item's page alike. Waiting for the trial button
    // makes sure that the next tap buys and does not open the result again.
    waitFor("下载试读");
    waitForRest();
    tap("2.00");
    submitPayPage(waitForPayPage());

    server.fail(kDownloads, standin::Fault::Trickling, {.times = 1, .delay = std::chrono::seconds(40)});
    tap("下载");
    // Bytes are on the disk a moment before they count as progress, without which there is nothing to go on with.
    ASSERT_TRUE(waitUntil([&] {
        const auto job = BSDownloader::sharedInstance().downloadingJobWithLibID(id);
        return job && job->progress() > 0 && Http::partialSize(files.filePath()) > 0;
    }));
    tap("暂停");
    EXPECT_EQ(statusOf(id), Stopped);
    tap("继续下载");
    tap("阅读");
    EXPECT_NE(server.requests(kDownloads).last().header("Range"), "");

    reading::waitForOpening();
    const QStringList events{"covertoBooklist",      "listtoBookinfo",    "btn_buy_clicked_charge", "downloadSubbook",
                             "pauseDownloadSubbook", "reDownloadSubbook", "finishdownSubbook",      "btn_red_clicked"};
    // Equal lists mean that each event was logged once and in this order.
    EXPECT_EQ(logged(events), events);
    takePicture("journey-reading");
    press(Qt::Key_Right);
    reading::waitForPage();
    const QString page = reading::textOnPage();
    // Takes a word of at least seven small letters, searching from a third of the way into the
    // page.
    const QString word = QRegularExpression(R"(\b[a-z]{7,}\b)").match(page, page.size() / 3).captured();
    reading::selectWord(word);
    tap("高亮");
    ASSERT_TRUE(waitUntil([&] { return highlighted() == word; }));
    reading::close();
    // Counted while the old edition is still installed, for comparison after the update.
    const int before = chapters(id);

    // The next start hears of the new edition by itself.
    quit();
    // Published between quitting and launching, so the running app cannot have heard of it.
    shop().publishNewVersion(id);
    launch();
    tap("云图书");
    waitFor("更新");
    takeFinishedPicture("journey-update");
    tap("Queequeg");
    waitFor("阅读");
    tap("更新");
    ASSERT_TRUE(reaches(id, Done));
    EXPECT_EQ(chapters(id), before + 1);
    backToShelf();
    waitUntilGone("更新");
    tap("Queequeg");
    reading::waitForOpening();
    // The new edition has one chapter more, yet the reading position and the highlight have to
    // survive the change of files.
    EXPECT_EQ(reading::textOnPage(), page);
    EXPECT_EQ(highlighted(), word);
    takePicture("journey-highlight");
    reading::close();

    tap("编辑");
    tap("删除Queequeg");
    waitForPart("高亮、备注和书签");
    takeFinishedPicture("journey-delete");
    tap("取消");
    waitForRest();
    EXPECT_TRUE(files.isInstalled());
    tap("删除Queequeg");
    tap("删除");
    waitUntilGone("Queequeg");
    // The title leaves the shelf first; the files and the notes are checked only after the
    // remaining work has settled.
    settle();
    EXPECT_FALSE(QFile::exists(files.folder()));
    EXPECT_TRUE(DataEngine::sharedInstance().getColumnsFromLocal().empty());
}

TEST_F(Journey, TheReaderSharesUpdatesAndShowsDetailsOfItsBook)
{
    const QString id = "2001";
    tap("云图书");
    openItem(id);
    tap("下载");
    tap("阅读");
    reading::waitForOpening();
    const auto choose = [](const QString& name) {
        reading::showOverlay();
        tap(name);
    };
    // The page from which the book was opened is not shown a second time.
    const auto depth = top().navigationController()->screens().size();
    choose("详情");
    waitFor("阅读");
    // One screen fewer than while reading: the reader has closed and the item's page below it is
    // used again.
    EXPECT_EQ(top().navigationController()->screens().size(), depth - 1);
    backToShelf();

    tap("唐诗三百首");
    reading::waitForOpening();
    choose("详情");
    tap("阅读");
    waitForRest();
    // Opened from the shelf, the book has no such page below it. Reading from its details must
    // lead back to the reader.
    EXPECT_EQ(&top(), &reading::screen());

    QImage shared;
    // Catches the picture that would be handed on for sharing. It is as wide as the screen and 51
    // higher, 619 in all.
    routes().share = [&](ViewController&, const ShareItem& item) { shared = item.image; };
    choose("分享");
    ASSERT_TRUE(waitUntil([&] { return !shared.isNull(); }));
    EXPECT_EQ(shared.size(), QSize(320, 568 + 51));

    // With nothing new on the server, the text passed in is shown. After a new version is
    // published, the same call updates the book under the open reader.
    routes().updateBook(top(), id, "none");
    waitFor("none");
    shop().publishNewVersion(id);
    routes().updateBook(top(), id, "none");
    waitFor("已更新到新的版本");
    EXPECT_TRUE(reading::screen().bookInfo().book().isCurrent());

    choose("详情");
    waitFor("阅读");
    // The book disappears while its details are open. Going back must end on the shelf, not in a
    // reader without a book.
    DataEngine::sharedInstance().getBookMgr().deleteBook(id);
    press(Qt::Key_Escape);
    waitFor("去书城");
}

} // namespace
