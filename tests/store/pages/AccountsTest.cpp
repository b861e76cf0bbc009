#include "StorePagesTest.h"
#include "kit/browser/KemlinSimpleWebviewController.h"
#include "standin/protocols/LoginService.h"
#include "store/accounts/BSPublishWebViewController.h"
#include "store/accounts/BSVerifiedAccountViewController.h"
#include "store/coins/KLPayLogViewController.h"
#include "store/comments/BSCommentViewController.h"
#include "store/item/BSBookDetialViewController.h"
#include "storecore/database/Collections.h"
#include "ui/web/WebView.h"

using namespace person;
using standin::Fault;

namespace {

class VerifiedAccount : public StorePagesTest {
protected:
    static constexpr auto kPodcast = "/carvile/act?m=podcast";
};

TEST_F(VerifiedAccount, PublicationsLeadToTextsItemsAndWebPages)
{
    openItem("7001");
    waitFor("发布（8）");
    waitFor("第一本英文书怎么挑");
    takeFinishedPicture("account");

    // The fault is spent on one request: the first tap ends at the reload button, and the reload
    // then gets a proper answer.
    server.fail(kPodcast, Fault::Empty, {.times = 1});
    tap("第一本英文书怎么挑");
    tap("重新加载");
    ASSERT_TRUE(waitUntil([] { return find<WebView>()->isLoaded() && find<WebView>()->contentHeight() > 100; }));
    takeFinishedPicture("publication");
    back();

    tap("本周荐书：灯塔看守人");
    waitFor("6.00");
    back();
    wheel({160, 400}, 200);
    tap("难书怎么读");
    EXPECT_TRUE(arrivesOn<KemlinSimpleWebviewController>());
    top().goBack();

    // Scrolls again at each poll, so that an end which moves while entries arrive is still
    // reached.
    EXPECT_TRUE(waitUntil([this] {
        scrollToEnd();
        return sees("写在开始");
    }));
}

TEST_F(VerifiedAccount, APublicationThatNamesNoItemOpensNothing)
{
    // One link has no id at all, the other has an id that is a step up in a path. Neither tap may
    // leave the account page.
    answer(kPodcast, QJsonArray{QJsonObject{{"id", "1"}, {"title", "no id"}, {"type", "book"}, {"href", "book"}},
                                QJsonObject{{"id", "2"}, {"title", "way out"}, {"type", "book"}, {"href", "id=.."}}});
    openItem("7001");
    tap("no id");
    tap("way out");
    EXPECT_NE(dynamic_cast<BSVerifiedAccountViewController*>(&top()), nullptr);
}

TEST_F(VerifiedAccount, FollowingPutsItOnTheShelfHoweverOftenTheButtonIsPressed)
{
    openItem("7001");
    // A press made while logged out is not carried over the login, so the button is pressed again
    // afterwards.
    tap("+关注");
    waitFor("登录后可以关注公众号");
    logIn();
    back();
    tap("+关注");
    waitFor("粉丝\n1281");
    EXPECT_TRUE(Collections::isBookCollectedByUser("7001"));

    tap("详细介绍");
    waitFor("功能介绍：");
    takeFinishedPicture("account-detail");
    // A server error is reported as a plain failure, while a dropped connection leaves open
    // whether the request got through. In both cases the item stays collected.
    server.fail(kPodcast, Fault::ServerError, {.times = 1});
    tap("取消关注");
    waitFor("网络异常，请稍后再试");
    server.fail(kPodcast, Fault::Dropping, {.times = 1});
    tap("取消关注");
    waitFor("没有收到书城的回应，可能已经发出");
    EXPECT_TRUE(Collections::isBookCollectedByUser("7001"));

    server.forgetRequests();
    // The held answer keeps the first request open while the second press lands. One request in
    // total shows that this press was ignored, and the followers drop from 1281 to 1280.
    server.fail(kPodcast, Fault::Held);
    tap("取消关注");
    tap("取消关注");
    ASSERT_TRUE(server.waitForRequests(kPodcast));
    server.release();
    waitFor("+关注");
    EXPECT_EQ(server.requests(kPodcast).size(), 1);
    EXPECT_FALSE(Collections::isBookCollectedByUser("7001"));
    back();
    waitFor("粉丝\n1280");
    EXPECT_TRUE(sees("+关注"));
}

TEST_F(VerifiedAccount, ItsOwnCommentsStandUnderItsName)
{
    logIn();
    openItem("7001");
    EXPECT_FALSE(sees("写评论"));
    tap("互动（5）");
    waitFor("@晚风  谢谢建议，下周就写。");
    EXPECT_GE(findAll("每日英语").size(), 2) << "the title, and the comment's author";
    takeFinishedPicture("account-comments");

    tap("写评论");
    ASSERT_TRUE(arrivesOn<BSCommentViewController>());
    // A comment on an account takes no rating, unlike one on an item.
    EXPECT_FALSE(sees("打个分："));
    type("hello there");
    tap("发送");
    waitFor("互动（6）");
    waitFor("hello there");
}

class Coins : public StorePagesTest {
protected:
    static constexpr auto kCoin = "/carvile/act?m=coin";

    void SetUp() override
    {
        StorePagesTest::SetUp();
        logIn();
    }
};

TEST_F(Coins, OrderNumbersHaveSevenDigitsAtLeast)
{
    // Padding fills up to seven digits and cuts nothing: 42 becomes 0000042, eight digits stay
    // eight, and a negative number is left unpadded.
    for (const auto& [id, text] :
         {std::pair{0, "KLBS0000000"}, {42, "KLBS0000042"}, {10000000, "KLBS10000000"}, {-5, "KLBS-5"}})
        EXPECT_EQ(PayLogTableViewCell::stringFromId(id), text);
}

TEST_F(Coins, TheAccountListsDownloadsPurchasesAndRecharges)
{
    openItem("3001");
    tap("6.00");
    submitPayPage(waitForPayPage());
    tap("下载");
    waitFor("阅读");
    back();

    tap("设置");
    tap(kUser);
    tap("下载/充值记录");
    waitFor("下载时间: 2024-06");
    takeFinishedPicture("coins-downloads");
    tap("详情");
    waitFor("阅读");
    back();

    // The account starts with 20.00, so the purchase leaves 20 - 6 = 14. The amount 3000 then adds
    // 30.00, which makes 44.
    tap("充值记录");
    waitFor("余额: 14.00金币");
    waitFor("-6.00金币");
    tap("账户充值");
    submitPayPage(waitForPayPage(), {{"amount", "3000"}});
    waitFor("余额: 44.00金币");
    waitFor("+30.00金币");
    EXPECT_EQ(findAll("+20.00金币").size(), 1);
    takeFinishedPicture("coins");
}

TEST_F(Coins, FailuresAreSaidAndCanBeRetried)
{
    // Without a limit on its times, this fault lasts until the server is healed.
    server.fail(kApi, Fault::Nonsense);
    push<KLPayLogViewController>();
    waitFor("加载失败，点击重试");
    server.heal();
    tap("加载失败，点击重试");
    waitFor("还没有下载记录");

    server.fail(kCoin, Fault::ServerError);
    tap("充值记录");
    waitFor("网络出现问题，请稍后再试");
    waitFor("加载失败，点击重试");
    server.heal();
    tap("加载失败，点击重试");
    waitFor("+20.00金币");
    waitFor("余额: 20.00金币");

    // The answer arrives after the user has left for another tab, and must not bring up a pay page
    // there. An absence can only be shown by waiting, here for a second.
    server.fail("/login/acc/co/cq", Fault::Held);
    tap("账户充值");
    app->tabViewController().gotoTab(Tab::Settings);
    server.release();
    EXPECT_FALSE(waitUntil([this] { return hasPayPage(); }, std::chrono::seconds(1)));
    app->tabViewController().gotoTab(Tab::Dictionary);

    server.with<standin::LoginService>([](auto& service) { service.expireSessions(); });
    tap("账户充值");
    waitFor("身份验证失败，请重新登录");
}

} // namespace
