/*
 * Tests the shelf tab and the links that lead into the store from outside, from a feed card and
 * from a web page. Most shelf tests put items into the records first, through the download and
 * collect helpers, and open the shelf afterwards, so that it starts from a known state. The
 * shelf's fixture replaces the routes that open books and lessons, and notes each one in `opened`,
 * so a test can tell an item that opened from one that led to its page.
 */
#include "ShopTest.h"
#include "books/DataEngine.h"
#include "core/Files.h"
#include "core/NotificationCenter.h"
#include "core/Reachability.h"
#include "core/Setting.h"
#include "core/Zip.h"
#include "kit/Routes.h"
#include "kit/browser/KemlinSimpleWebviewController.h"
#include "samplebooks/SampleEpub.h"
#include "settings/Servers.h"
#include "store/shelf/BSBookCell.h"
#include "store/shelf/BSShelfView.h"
#include "storecore/download/ItemFiles.h"
#include "storeready/DeleteAnimation.h"
#include "ui/controls/RemoteImageView.h"
#include "util/Notifications.h"

using namespace person;
using enum DownloadStatus;
using standin::Fault;
using testing::ElementsAre;

namespace {

const QString kRecommendations = "/carvile/act?m=home";

// A view that is no remote image counts as loaded, so a screen without covers passes at once.
// Pictures taken after this do not depend on how fast images arrive.
void waitForCovers()
{
    EXPECT_TRUE(waitUntil([] {
        return std::ranges::all_of(showingViews(), [](View* view) {
            const auto* cover = dynamic_cast<RemoteImageView*>(view);
            return !cover || cover->hasLoaded();
        });
    }));
    waitForRest();
}

class ShelfScreen : public ShopTest {
protected:
    void openShelf()
    {
        launch();
        // Set after the launch and before the shelf is shown. The prefixes tell apart which of the
        // two routes was taken.
        routes().openBook = [this](ViewController&, const QString& id) { opened << "book " + id; };
        routes().openLesson = [this](ViewController&, const StoreLesson& lesson) {
            opened << "lesson " + lesson.title;
        };
        tap("云图书");
        waitFor("去书城");
    }

    // Other views may bear the same title, so the first one that is a shelf cell is taken. The
    // cell belongs to the shelf, and the tests look it up again after each change.
    static BSBookCell* tile(const QString& title)
    {
        waitFor(title);
        for (View* view : findAll(title)) {
            if (auto* cell = dynamic_cast<BSBookCell*>(view))
                return cell;
        }
        throw std::runtime_error("no tile");
    }

    QStringList opened;
};

TEST_F(ShelfScreen, AnEmptyShelfIsStockedOnceWithRecommendations)
{
    // Only the first answer is unreadable. The shelf therefore stays empty, and coming back to the
    // tab asks a second time.
    server.fail(kRecommendations, Fault::Nonsense, {.times = 1});
    openShelf();
    ASSERT_TRUE(server.waitForRequests(kRecommendations));
    waitFor("书架还是空的");
    takePicture("shelf-empty");
    tap("词典");
    tap("云图书");

    tap(tile("编辑精选"));
    waitFor("咖啡馆英语");
    press(Qt::Key_Escape);
    tap(tile("唐诗三百首"));
    tap("下载");
    waitFor("阅读");
    press(Qt::Key_Escape);
    waitForRest();
    EXPECT_EQ(Shelf::items().size(), 5);

    tap("编辑");
    for (const Shelf::Item& item : Shelf::items())
        tap("删除" + item.book.displayName);
    tap("完成");
    EXPECT_TRUE(waitUntil([] { return !find<BSBookCell>(); }));
    waitForRest();
    // One request failed and one stocked the shelf. Emptying the shelf by hand must not set off a
    // third.
    EXPECT_EQ(server.requests(kRecommendations).size(), 2);
}

TEST_F(ShelfScreen, TheLastItemIsNotRecommendedAgainOnceDeleted)
{
    download("2001");
    openShelf();
    tap("编辑");
    tap("删除唐诗三百首");
    waitFor("书架还是空的");
    waitForRest();
    // Deleting the last item does not ask by itself. The recommendations come on the next visit to
    // the tab, and then without the deleted book.
    EXPECT_TRUE(server.requests(kRecommendations).isEmpty());

    tap("词典");
    tap("云图书");
    waitFor("编辑精选");
    waitForRest();
    EXPECT_FALSE(sees("唐诗三百首"));
}

TEST_F(ShelfScreen, EachTileShowsItsStateAndOpensWhereItBelongs)
{
    // An item whose package is a book of one chapter, which the shelf is to open as a lesson and
    // not as a book.
    server.with<standin::StoreService>([](standin::StoreService& shop) {
        shop.add({.id = "lesson", .title = "听力第一课", .cover = "rain", .pack = [](const auto&, bool) {
                      return SampleEpub().chapter("one", "<p>Listen</p>").bytes();
                  }});
    });
    for (const char* id : {"2001", "3002", "lesson", "4004"})
        download(id);
    // The order matters: 4004 is installed in its old version, then a new one is published, and
    // collecting it again lets the records learn of that. Without the second collecting, the tile
    // would have no update to show.
    publishNewVersion("4004");
    for (const char* id : {"4004", "7002", "5001"})
        collect(id);
    BookRecords::updateDownloadStatus(Done, "5001");
    // A stopped download at 0.6 must read as "60%" on its tile.
    BookRecords::updateDownload(Stopped, 0.6, collect("1001").bookID);
    openShelf();
    EXPECT_EQ(tile("托福核心词汇")->accessibleValue(), "有更新");
    EXPECT_EQ(tile("Moby-Dick")->accessibleValue(), "60%");
    waitForCovers();
    takePicture("shelf");

    tap(tile("唐诗三百首"));
    tap(tile("听力第一课"));
    waitForRest();
    // Only installed items open directly. The ones below lead to their page, from where Escape
    // returns to the shelf.
    EXPECT_THAT(opened, ElementsAre("book 2001", "lesson 听力第一课"));
    for (const auto& [title, button] : {std::pair("托福核心词汇", "更新"), std::pair("白鲸连载", "订阅"),
                                        std::pair("Moby-Dick", "取消下载"), std::pair("夜读", "关注")}) {
        tap(tile(title));
        // Until the shelf is out of sight, `waitForPart` could match one of its own views instead
        // of the page's button.
        waitUntilGone("我的资源");
        waitForPart(button);
        press(Qt::Key_Escape);
        waitForRest();
    }

    // A recommendation does not say that it is an account.
    Collections::collectBookWithTitle("船长日志", {}, "7001", 0, {});
    tap("词典");
    tap("云图书");
    tap(tile("船长日志"));
    waitForPart("关注");
    press(Qt::Key_Escape);
    waitForRest();

    // The files vanish while the records still call the item installed. The first tap reports the
    // loss and the second offers the download, so the loss must have been noted in between.
    Files::remove(ItemFiles::of("3002")->folder());
    tap(tile("双语晨读"));
    waitFor("找不到书");
    waitForRest();
    tap(tile("双语晨读"));
    waitFor("下载");
}

TEST_F(ShelfScreen, EditingDeletesAndOpensNothing)
{
    download("2003");
    download("2004");
    openShelf();
    waitForCovers();
    longPress(tile("李白诗选")->frameInWindow().center());
    waitFor("完成");
    takePicture("shelf-editing");
    // While the shelf is being edited, neither a tile nor the way to the store may react. `opened`
    // stays empty and the shelf's heading stays in view.
    tap(tile("杜甫诗选"));
    tap("去书城");
    waitForRest();
    // Two taps in quick succession on one spot must delete one book only, even if another tile
    // moves into the place. Of the two books, one is left.
    tapAt(findAll("删除李白诗选").first()->frameInWindow().center(), 2);
    waitUntilGone("李白诗选");
    waitForRest();
    EXPECT_TRUE(opened.isEmpty() && sees("我的资源"));
    EXPECT_FALSE(ItemFiles::of("2003")->isInstalled());
    EXPECT_EQ(DataEngine::sharedInstance().getColumnsFromLocal().size(), 1);

    press(Qt::Key_Escape);
    waitUntilGone("删除杜甫诗选");
    auto* shelf = find<BSShelfView>();
    DeleteAnimation animation(*shelf);
    animation.startDeleteAnimation();
    EXPECT_TRUE(waitUntil([&] { return shelf->cellWithTag(0)->rotation() != 0; }));
    animation.stopDeleteAnimation();
    // Stopping has to put the tile back upright at once, as this is read without a wait. There is
    // no second cell, since one book was deleted.
    EXPECT_EQ(shelf->cellWithTag(0)->rotation(), 0);
    EXPECT_FALSE(shelf->cellWithTag(1));
}

TEST_F(ShelfScreen, DownloadsShowOnTheirCoversAndPauseOffWiFi)
{
    const Book book = collect("1001");
    openShelf();
    // The package trickles in over 40 seconds, long enough to see a percentage above zero and to
    // cut the connection midway.
    server.fail(kPackages, Fault::Trickling, {.times = 1, .delay = std::chrono::seconds(40)});
    BSDownloader::sharedInstance().download(book);
    ASSERT_TRUE(waitUntil([] { return tile("Moby-Dick")->accessibleValue().remove('%').toInt() > 0; }));

    Reachability::force(Reachability::Status::Cellular);
    waitForStatus("1001", Stopped);
    Reachability::force(Reachability::Status::WiFi);
    waitForStatus("1001", Done);
    // Back on WiFi the download goes on by itself. The Range header shows that it asked for the
    // rest and did not begin anew.
    EXPECT_NE(server.requests(kPackages).last().header("Range"), "");
    EXPECT_TRUE(waitUntil([] { return tile("Moby-Dick")->accessibleValue().isEmpty(); }));
}

TEST_F(ShelfScreen, WithoutAServerBooksOpenAndTheCatalogueSaysWhyItIsShut)
{
    download("2003");
    Servers::setAddress(Server::Dictionary, {});
    openShelf();
    tap(tile("李白诗选"));
    waitForRest();
    EXPECT_THAT(opened, ElementsAre("book 2003"));
    tap("添加");
    waitFor("书城需要连接服务器");
    takePicture("shelf-no-server");
}

TEST_F(ShelfScreen, TheTabsBadgeCountsNewItemsAndUpdatedParts)
{
    collect("5001");
    BookRecords::updateDownloadStatus(Done, "5001-2");
    publishNewVersion("5001-2");
    const int stock = server.with<standin::StoreService>([](auto& shop) { return int(shop.items().size()); });
    // The count of items last seen is set two below the shop's stock, which makes two new items.
    // With the one updated part, 5001-2, the badge shows 3.
    Setting<int>("default_key_bsBook_updateNum").set(stock - 2);
    launch();
    waitFor("3");

    tap("云图书");
    // Only a part has a new version, yet the tile of the whole series has to show it.
    EXPECT_EQ(tile("白鲸连载")->accessibleValue(), "有更新");
    EXPECT_EQ(findAll("更新").size(), 2);
    waitForCovers();
    takePicture("shelf-news");
    tap("去书城");
    waitForRest();
    press(Qt::Key_Escape);
    waitForRest();
    // A visit to the store clears the mark for new items. The one for the updated part stays.
    EXPECT_EQ(findAll("更新").size(), 1);
}

using StoreLink = ShopTest;

TEST_F(StoreLink, FromOutsideOpensABookOrRefreshesAfterPaying)
{
    launch();
    EXPECT_TRUE(app->handleOpenURL("kldict://book?id=2003"));
    waitFor("详细信息");
    waitFor("李白诗选");
    waitForRest();

    int refreshes = 0;
    const Lifetime listener;
    NotificationCenter::observe(listener, Notifications::kEventRefreshBook, [&] { ++refreshes; });
    for (const char* link :
         {"kldict://epay?success=true", "kldict://coin?success=true&n=6", "kldict://epay?success=false"})
        app->handleOpenURL(link);
    // Two links report success and one does not, so the listener is called twice. Nothing is
    // waited for: the notice has to go out before `handleOpenURL` returns.
    EXPECT_EQ(refreshes, 2);

    // A well-formed id that the shop does not know and an id that is not acceptable, such as "..",
    // give different messages.
    app->handleOpenURL("kldict://book?id=unknown");
    waitFor("这个资源暂时无法查看");
    app->handleOpenURL("kldict://book?id=..");
    waitFor("无法打开这个链接");
}

TEST_F(StoreLink, OnAFeedCardOpensTheItem)
{
    launch();
    auto* feed = find<WaterfallView>();
    QString card;
    // Any of the three titles will do. As long as none is in sight, each try scrolls to the end of
    // the feed to bring up further cards.
    ASSERT_TRUE(waitUntil([&] {
        for (const char* title : {"The Lighthouse Keeper", "Moby-Dick", "300 Tang Poems"})
            card = sees(title) ? title : card;
        if (card.isEmpty())
            feed->setContentOffset(feed->maximumOffset());
        return !card.isEmpty();
    }));
    waitForRest();
    takePicture("feed-book-card");
    tap(card);
    waitFor("详细信息");
}

TEST_F(StoreLink, OnAWebPageOpensAList)
{
    // The page sends itself to one of the app's own links as soon as it loads, so the browser
    // screen must pass it on as a list and not try to load it.
    server.route("/page", [](const standin::Request&) {
        return standin::Reply::html("<body onload=\"location = 'kldict://carvile/itemlist?from=web&id=22'\">");
    });
    launch();
    const auto browser = makeScreen<KemlinSimpleWebviewController>();
    front().navigationController()->push(browser);
    browser->openURL(server.url("/page").toString());
    waitFor("夜长的时候，适合读短的句子。");
    waitFor("唐诗三百首");
    waitForCovers();
    takePicture("list-with-banner");
}

} // namespace
