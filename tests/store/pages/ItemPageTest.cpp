#include "StorePagesTest.h"
#include "auth/AuthServer.h"
#include "core/Files.h"
#include "core/Reachability.h"
#include "kit/browser/KemlinSimpleWebviewController.h"
#include "standin/protocols/LoginService.h"
#include "store/item/BSBookDetialViewController.h"
#include "store/item/BSPreviewImagesViewController.h"
#include "store/parts/ForeignTextViewController.h"
#include "store/parts/RatingStars.h"
#include "store/parts/StoreItem.h"
#include "storecore/database/BookRecords.h"
#include "storecore/database/Collections.h"
#include "storecore/download/ItemFiles.h"
#include "storeready/Favorites.h"
#include "ui/controls/Button.h"
#include "ui/controls/PageControl.h"
#include "ui/controls/ProgressView.h"
#include "ui/web/WebView.h"

using namespace person;
using standin::Fault;
using Status = DownloadStatus;

namespace {

class ItemPage : public StorePagesTest {};

TEST_F(ItemPage, WhatHasArrivedOfOneItemCanBeThrownAway)
{
    const QString part = ItemFiles::of("3001")->filePath() + ".part";
    const QString another = ItemFiles::of("3002")->filePath() + ".part";
    ASSERT_TRUE(Files::write(part, "begun") && Files::write(another, "begun"));
    // The id alone is enough to find the partial file; the item needs no record.
    Book book;
    book.bookID = "3001";
    ItemDownloads::removeJobTmpFile(book);
    EXPECT_FALSE(QFile::exists(part));
    EXPECT_TRUE(QFile::exists(another));
}

TEST_F(ItemPage, ShowsFactsScreenshotsAndItemsLikeIt)
{
    openItem("3001");
    for (const char* text : {"12.00", "6.00", "下载试读", "应用截图"})
        waitFor(text);
    waitForPart("更新时间: 2024-");
    EXPECT_FALSE(sees("列表"));
    takeFinishedPicture("item");

    tap("截图 2");
    ASSERT_TRUE(arrivesOn<BSPreviewImagesViewController>());
    // Pages count from 0, so the second screenshot is page 1, and a drag to the left leads to page
    // 2.
    EXPECT_EQ(find<PageControl>()->currentPage(), 1);
    takeFinishedPicture("item-screenshots");
    drag({260, 300}, {40, 300});
    EXPECT_TRUE(waitUntil([] { return find<PageControl>()->currentPage() == 2; }));
    back();

    scrollToEnd();
    takeFinishedPicture("item-end");
    tap("咖啡馆英语");
    waitFor("下载");
    waitFor("详情介绍");
    takeFinishedPicture("item-free");
    back();
    EXPECT_TRUE(waitFor("详细信息")->accessibleState().selected);
    EXPECT_EQ(callsOf("simiBook").size(), 2) << "once for each of the two items";
}

TEST_F(ItemPage, StarsRoundToHalves)
{
    using enum RatingStars::Star;
    RatingStars stars(16);
    // The rating goes to the nearest half: 3.1 becomes 3.0 and leaves the fourth star empty, 3.5
    // fills half of it, and 3.9 becomes 4.0 and fills it.
    for (const auto& [rating, fourth] : {std::pair{3.0, Empty}, {3.1, Empty}, {3.5, Half}, {3.9, Full}}) {
        stars.setRating(rating);
        EXPECT_EQ(stars.starAt(4), fourth) << rating;
    }
}

TEST_F(ItemPage, AnItemKnownByItsIdAloneWaitsForTheServerAndCanBeAskedForAgain)
{
    ViewController* const before = &top();
    // An id also names files on disk, so an empty one or one with path steps must open no page.
    for (const char* id : {"", "..", "../books"})
        openStoreItem(top(), Book{.bookID = id});
    ASSERT_EQ(&top(), before);

    server.fail(kApi, Fault::Nonsense);
    openStoreItem(top(), Book{.bookID = "0_3005"});
    waitFor("重新加载");
    EXPECT_FALSE(sees("下载")) << "not even its price is known";
    server.heal();
    tap("重新加载");
    waitFor("下载");
    EXPECT_EQ(top().navigationBar()->title(), "夜车");

    back();
    // With the server out of reach, the page can only show what was kept from the load before.
    // This also shows that 0_3005 and 3005 are the same item.
    server.fail(kApi, Fault::Dropping);
    openStoreItem(top(), Book{.bookID = "3005"});
    waitFor("详情介绍");
    EXPECT_TRUE(sees("下载"));
}

TEST_F(ItemPage, ADescriptionRunsNoScriptAndOnlyItsWebLinksLeadOn)
{
    const QString link = "<a style='display: block; height: 60px' href='%1'>link</a>";
    // Three ways to reach /ran without a tap: a script, the error handler of a picture that fails
    // to load, and a refresh. Both links are blocks 60 high, so the taps at 30 and 90 hit the
    // first and the second. The tall block at the end tests the height limit.
    shop().item("3005")->description =
        QString("<script>new Image().src = '%1/ran'</script><img src='%1/missing' style='display: none' "
                "onerror='new Image().src = \"%1/ran\"'><meta http-equiv='refresh' content='0; url=%1/ran'>")
            .arg(server.address()) +
        link.arg("kldict://book?id=1001") + link.arg(server.address() + "/feed/articles/3") +
        "<div style='height: 900000px'></div>";
    // Without a login there would be no session to send along, and the check for an empty cookie
    // would prove nothing.
    logIn();
    openItem("3005");
    waitFor("详情介绍");
    WebView* page = find<WebView>();
    // Blocks until the page has been drawn; before that neither its height nor the places of its
    // links can be relied on.
    answerOf<bool>([page](auto done) { page->whenDrawn(Owner::app(), [done] { done(true); }); });
    EXPECT_LE(page->height(), 4000);

    tapAt(page->mapToScene({20, 30}));
    tapAt(page->mapToScene({20, 90}));
    ASSERT_TRUE(arrivesOn<KemlinSimpleWebviewController>());
    // A fourth screen would mean that the first link, which is not a web link, had led somewhere
    // too.
    EXPECT_EQ(top().navigationController()->screens().size(), 3);
    ASSERT_TRUE(server.waitForRequests("/missing")) << "pictures are fetched";
    EXPECT_EQ(server.requests("/missing").first().header("Cookie"), "") << "or one could follow and comment for us";
    // Checked after the picture was requested, since its error handler could not have run any
    // earlier.
    EXPECT_TRUE(server.requests("/ran").isEmpty());

    top().goBack();
    waitForRest();
    scrollToEnd();
    takeFinishedPicture("item-long");
    tap("阅读全文");
    ASSERT_TRUE(arrivesOn<ForeignTextViewController>());
    EXPECT_TRUE(waitUntil([] { return find<WebView>()->contentHeight() > 900000; }));
}

TEST_F(ItemPage, ADownloadPausesGoesOnAndIsRead)
{
    openItem("1001");
    // Spread over 20 seconds, the download leaves time to pause it. Only this one request is
    // slowed, so going on is quick.
    server.fail(kDownloads, Fault::Trickling, {.times = 1, .delay = std::chrono::seconds(20)});
    tap("下载");
    waitForPart("%");
    takeFinishedPicture("item-downloading");
    tap("暂停");
    waitFor("取消下载");
    EXPECT_EQ(statusOf("1001"), Status::Stopped);
    EXPECT_FALSE(sees("下载资料失败"));
    takeFinishedPicture("item-paused");
    EXPECT_TRUE(find<ProgressView>());
    tap("继续下载");
    tap("阅读");
    EXPECT_TRUE(waitUntil([&] { return opened == QStringList{"1001"}; }));
    // The range shows that the download went on from the part already on disk instead of starting
    // over.
    EXPECT_FALSE(server.requests(kDownloads).last().header("Range").isEmpty());
    EXPECT_TRUE(Collections::isBookCollectedByUser("1001"));

    // The files vanish without the records being told. The tap on read has to notice this and
    // offer the download again.
    Files::remove(ItemFiles::of("1001")->folder());
    tap("阅读");
    waitFor("下载");
}

TEST_F(ItemPage, TheOldVersionStaysReadableWhileItsUpdateFails)
{
    openItem("4001");
    tap("下载");
    waitFor("阅读");
    back();
    openItem("4001");

    // A failed update must not touch the installed version, which is opened right after it.
    server.fail(kDownloads, Fault::ServerError, {.times = 1});
    tap("更新");
    waitFor("服务器暂时无法提供下载");
    tap("阅读");
    EXPECT_TRUE(waitUntil([&] { return opened == QStringList{"4001"}; }));
    tap("更新");
    // The read button was there during the update too, so only the status tells that the update is
    // over.
    EXPECT_TRUE(reaches("4001", Status::Done));
    waitFor("阅读");
    EXPECT_FALSE(sees("更新"));
}

TEST_F(ItemPage, AnItemIsTriedThenBoughtOnThePayPage)
{
    openItem("3001");
    server.fail(kDownloads, Fault::Dropping);
    tap("下载试读");
    waitFor("下载试读失败");
    server.heal();
    tap("下载试读");
    tap("试读");
    // The trial is opened under an id of its own, apart from the full item.
    EXPECT_TRUE(waitUntil([&] { return opened == QStringList{"3001@test"}; }));

    tap("6.00");
    waitFor("登录后可以进行购买");
    logIn();
    back();

    constexpr auto kTicket = "/login/acc/se/cross/first";
    server.fail(kTicket, Fault::ServerError, {.times = 1});
    tap("6.00");
    waitFor("网络出现问题，请稍后再试");

    server.forgetRequests();
    // The second tap goes to the button's position while the first request is unanswered. One
    // request in the log shows that it did not start a second purchase.
    server.fail(kTicket, Fault::Held);
    tap("6.00");
    ASSERT_TRUE(server.waitForRequests(kTicket));
    tapAt(waitFor("6.00")->frameInWindow().center());
    server.release();
    const QUrl page = waitForPayPage();
    EXPECT_EQ(server.requests(kTicket).size(), 1);
    // Wraps the page's query in a request to use its parser, which gives the user name to compare.
    EXPECT_EQ(standin::Request{.rawQuery = page.query(QUrl::FullyEncoded)}.query("user"), kUser);

    submitPayPage(page);
    tap("下载");
    waitFor("阅读");
    EXPECT_FALSE(sees("试读"));

    back();
    // Once downloaded, a bought item can be read without a login.
    AuthServer::sharedInstance().logout();
    openItem("3001");
    tap("阅读");
    EXPECT_TRUE(waitUntil([&] { return opened.last() == "3001"; }));
}

TEST_F(ItemPage, AnotherAccountsPurchaseLeavesItForSale)
{
    // The purchase is recorded before anyone logs in, so it does not count for the account that
    // logs in next, and the price has to stay.
    BookRecords::insertBooksWithLibInfo(BSMsgLibInfo(QJsonObject{{"id", "3001"},
                                                                 {"bought", true},
                                                                 {"meta", QJsonObject{{"amount", "6.00"}}},
                                                                 {"statistic", QJsonObject{{"version", 1}}}}));
    logIn();
    openItem("3001");
    waitFor("6.00");
}

TEST_F(ItemPage, ACardHasNoTrialAndOnceBoughtLeadsToTheMessages)
{
    logIn();
    openItem("6001");
    waitFor("12.00");
    EXPECT_FALSE(sees("下载试读"));
    tap("12.00");
    submitPayPage(waitForPayPage());
    tap("已购买");
    waitFor("消息中心");
}

TEST_F(ItemPage, TakingAnItemOffTheShelfAsksAboutItsFiles)
{
    openItem("3002");
    tap("下载");
    waitFor("阅读");
    ItemState item(BookRecords::bookInfoByID("3002").value());
    // Keeping the files removes only the place on the shelf; the item stays installed and its
    // status stays Done.
    actionFavorite(top(), item);
    waitFor("取消收藏双语晨读");
    tap("保留");
    EXPECT_TRUE(waitUntil([] { return !Collections::isBookCollectedByUser("3002"); }));
    EXPECT_EQ(statusOf("3002"), Status::Done);

    // The item is off the shelf now, so the first call puts it back and the second one asks again.
    actionFavorite(top(), item);
    actionFavorite(top(), item);
    tap("删除");
    EXPECT_TRUE(waitUntil([] { return !ItemFiles::of("3002")->isInstalled(); }));

    bool confirmed = false;
    BSDialogUtils::unFavAccount(top(), "夜读", [&] { confirmed = true; });
    waitFor("取消关注夜读");
    tap("确定");
    EXPECT_TRUE(waitUntil([&] { return confirmed; }));
}

class Series : public StorePagesTest {
protected:
    void SetUp() override
    {
        StorePagesTest::SetUp();
        // Makes the series free, so its parts can be downloaded without a login or a purchase. A
        // test that needs a price sets it again before opening the page.
        shop().item("5002")->amount = 0;
    }

    void openList()
    {
        openItem("5002");
        tap("列表");
    }
};

TEST_F(Series, IsSubscribedToAndThenOpensOnItsList)
{
    openItem("5001");
    EXPECT_TRUE(waitFor("详细信息")->accessibleState().selected);
    tap("订阅");
    waitFor("取消订阅");
    back();
    openItem("5001");
    EXPECT_TRUE(waitFor("列表")->accessibleState().selected);
    tap("取消订阅");
    EXPECT_FALSE(Collections::isBookCollectedByUser("5001", Collections::kSubscriptions));
}

TEST_F(Series, ItsUpdateIsOverWhenNoPartWaitsForOne)
{
    openList();
    tap("第二周");
    waitFor("打开 第二周");
    // Marks the series and its one installed part by hand. Opening the list must leave the mark on
    // the series while that part waits; updating the part clears both. Parts that were never
    // downloaded do not count.
    BookRecords::updateDownloadStatus(Status::UpdateAvailable, "5002");
    BookRecords::updateDownloadStatus(Status::UpdateAvailable, "5002-2");
    back();
    openList();
    EXPECT_EQ(BookRecords::downloadStatusOfBook("5002"), Status::UpdateAvailable);
    tap("更新 第二周");
    waitFor("打开 第二周");
    EXPECT_EQ(BookRecords::downloadStatusOfBook("5002"), Status::Done);
}

TEST_F(Series, PartsAreDownloadedOpenedAndTidiedAway)
{
    openList();
    tap("显示已下载");
    waitFor("该书籍还没有已下载文件");
    tap("显示全部");
    tap("第二周");
    tap("打开 第二周");
    EXPECT_TRUE(waitUntil([&] { return opened == QStringList{"5002-2"}; }));

    tap("整理资源");
    waitUntilGone("第一周");
    // Tapping another tab while tidying must not end it: the delete button is still used
    // afterwards.
    tap("评论");
    tap("删除 第二周");
    waitFor("该书籍还没有已下载文件");
    takeFinishedPicture("series-tidied");
    EXPECT_TRUE(waitUntil([] { return !ItemFiles::of("5002-2")->isInstalled(); }));
    tap("完成");
    waitFor("下载 第二周");
}

TEST_F(Series, DownloadingAllSkipsWhatRunsAndStoppingKeepsWhatWasThere)
{
    openList();
    tap("第一周");
    waitFor("打开 第一周");
    // The first week is now installed but outdated, the others are absent, so stopping has two
    // different states to return to.
    shop().publishNewVersion("5002-1");
    back();
    openItem("5002");
    waitFor("有更新");

    server.forgetRequests();
    // All downloads hang from here on, which keeps the parts in their waiting states until the
    // release.
    server.fail(kDownloads, Fault::Held);
    tap("第二周");
    waitFor("等待中...");
    takeFinishedPicture("series");
    tap("下载全部");
    tap("确定");
    ASSERT_TRUE(server.waitForRequests(kDownloads, 2));
    tap("暂停 第三周");
    waitFor("已暂停");
    tap("取消 第三周");
    tap("停止下载");
    // The first week falls back to its installed version with the update still on offer, the other
    // two to nothing. Pausing, cancelling and stopping sent no further request.
    waitFor("更新 第一周");
    EXPECT_EQ(statusOf("5002-2"), Status::None);
    EXPECT_EQ(statusOf("5002-3"), Status::None);
    EXPECT_EQ(server.requests(kDownloads).size(), 2);

    server.release();
    tap("下载全部");
    tap("确定");
    EXPECT_TRUE(reaches("5002", Status::Done));
    waitFor("下载全部");
    tap("订阅");
    waitFor("取消订阅");
    // Finishing a download does not open the part by itself.
    EXPECT_TRUE(opened.isEmpty());
}

TEST_F(Series, AMobileNetworkIsAskedAbout)
{
    openList();
    // Switched only now, with the list already loaded. Refusing leaves the part untouched, and
    // agreeing once does not cover the later update, which asks again in its own words.
    Reachability::force(Reachability::Status::Cellular);
    tap("第一周");
    waitForPart("下载将消耗一定流量");
    tap("取消");
    waitForRest();
    EXPECT_EQ(statusOf("5002-1"), Status::None);
    tap("第一周");
    tap("继续");
    waitFor("打开 第一周");

    shop().publishNewVersion("5002-1");
    back();
    openItem("5002");
    tap("更新 第一周");
    waitForPart("更新将消耗一定流量");
    tap("继续");
    waitFor("打开 第一周");
}

TEST_F(Series, ThePartsOfOneThatCostsSomethingLeadToThePayPage)
{
    // Overrides the free price of the set-up, and does so before the page is loaded. Downloading
    // everything and tapping one part must both lead to the purchase.
    shop().item("5002")->amount = 9;
    logIn();
    openList();
    tap("下载全部");
    waitFor("尚未购买该资源，是否前往购买？");
    tap("取消");
    tap("第一周");
    tap("购买");
    submitPayPage(waitForPayPage());
    waitFor("订阅");
    tap("第一周");
    waitFor("打开 第一周");
}

} // namespace
