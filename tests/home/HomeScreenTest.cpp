/*
 * Drives the whole app through taps, keys and drags and checks the home screen: feed, header,
 * search bar, and what its cards and links open. OfflineHome tests start without a server and see
 * packaged content; Home tests have one, and some replace its feed with a ScriptedFeed before
 * launch. Screens move and answers arrive over time, so steps are separated by waits for text, for
 * rest or for a condition.
 */
#include "Feeds.h"
#include "core/UserDefaults.h"
#include "database/KLDictHistory.h"
#include "home/BasicIndexCell.h"
#include "home/DailySentenseViewController.h"
#include "home/IndexContainerViewController.h"
#include "home/IndexHeaderView.h"
#include "kit/browser/KemlinSimpleWebviewController.h"
#include "query/IndexQueryInputView.h"
#include "query/QueryListView.h"
#include "result/DictResultViewController.h"
#include "settings/DictSettings.h"
#include "settings/Servers.h"
#include "testapp/AppTest.h"
#include "testui/SystemOpener.h"
#include "ui/controls/RemoteImageView.h"
#include "ui/web/WebView.h"

using namespace std::chrono_literals;
using namespace person;

namespace {

const QString kPrompt = "在此输入要翻译的文本";
// Its presence on screen shows that packaged content is in use.
const QString kPackagedSentence = "Every new word is a small door left open.";

// Waits for movement to end first, so a screen on its way in or out is not mistaken for the
// current one.
template <class Screen>
bool isOn()
{
    waitForRest();
    return dynamic_cast<Screen*>(Window::shared()->visibleScreen()) != nullptr;
}

// Views that are no remote pictures count as done, so this is also true when no picture is
// showing; wait for the content first.
bool picturesHaveCome()
{
    return std::ranges::all_of(showingViews(), [](View* view) {
        const auto* picture = dynamic_cast<RemoteImageView*>(view);
        return !picture || picture->hasLoaded();
    });
}

void pullDown()
{
    waitForRest();
    drag({160, 60}, {160, 300});
}

using OfflineHome = AppTest;

TEST_F(OfflineHome, TheFirstStartShowsPackagedSentencesWithPicturesAndSoDoesAClearedCache)
{
    launch();
    waitFor(kPackagedSentence);
    EXPECT_TRUE(waitUntil(picturesHaveCome));
    takePicture("home-offline");
    tap("A little every day takes you a long way.");
    EXPECT_TRUE(isOn<DailySentenseViewController>());
    press(Qt::Key_Escape);
    pullDown();
    // Without a server a pull-down explains itself instead of reporting a failed update.
    waitFor("还没有设置服务器，首页暂时不会更新");

    tap("设置");
    tap("清除缓存");
    tap("清除");
    waitFor("缓存已清除");
    tap("词典");
    waitFor(kPackagedSentence);
    EXPECT_TRUE(waitUntil(picturesHaveCome));
    // Clearing the cache leads back to the packaged cards rather than to an empty grid.
    EXPECT_EQ(find<WaterfallView>()->numberOfCells(), 4);
}

TEST_F(OfflineHome, TypingSuggestsAtOnceReturnLooksUpAndCancelLeadsBackToTheFeed)
{
    launch();
    type("ru");
    waitForRest();
    // No wait follows this key: the suggestions must be there as soon as the letter is typed.
    type("n");
    EXPECT_TRUE(sees("running"));
    takePicture("home-suggest");
    type("\n");
    ASSERT_TRUE(isOn<DictResultViewController>());
    tap("取消");
    ASSERT_TRUE(isOn<IndexContainerViewController>());
    EXPECT_TRUE(sees(kPackagedSentence));
    EXPECT_FALSE(sees("取消"));

    // Searching again while the bar is still on its way back.
    press(Qt::Key_F, Qt::ControlModifier);
    // The second Ctrl+F comes before the bar is at rest. The bar must still end at the top, with
    // no text left over.
    press(Qt::Key_Escape);
    press(Qt::Key_F, Qt::ControlModifier);
    waitForRest();
    EXPECT_EQ(find<IndexQueryInputView>()->frameInWindow().top(), 0);
    EXPECT_EQ(find<IndexQueryInputView>()->text(), "");
    // The word looked up earlier is now offered as history.
    waitFor("run");
    tap("中英");
    takePicture("home-languages");
    // Closes only the language choice; the history beneath must still take the tap.
    press(Qt::Key_Escape);
    tap("run");
    EXPECT_TRUE(isOn<DictResultViewController>());
}

TEST_F(OfflineHome, TheHistoryListsEveryWordThatWasLookedUp)
{
    // Words are added from 0 to 299 and listed newest first, so "word 299" shows at once and "word
    // 0" only at the very end.
    for (int number = 0; number < 300; ++number)
        ASSERT_TRUE(KLDictHistory::sharedInstance().addWord(QString("word %1").arg(number), {}, {}));
    launch();
    tap(kPrompt);
    waitFor("word 299");
    waitForRest();
    TableView& list = *find<QueryListView>();
    EXPECT_EQ(list.numberOfRows(), 300);
    list.setContentOffset(list.maximumOffset());
    waitFor("word 0");
}

TEST_F(OfflineHome, TheWordsThatSwitchAdvertisementsAreNotLookedUp)
{
    launch();
    tap(kPrompt);
    // The return key would normally start a lookup; this phrase flips the stored flag and leaves
    // the home screen in place.
    type("我要看广告\n");
    waitFor("看广告模式: 开");
    EXPECT_TRUE(UserDefaults::standard().flag("willing_watch_ad"));
    EXPECT_TRUE(isOn<IndexContainerViewController>());
}

using Home = OnlineAppTest;

TEST_F(Home, TheFeedComesByItselfPagesItsHeaderAndOpensWhatItShows)
{
    // Set before launch, since the feed asks for the current day as soon as it appears.
    Clock::set(QDateTime({2024, 3, 10}, {12, 0}));
    launch();
    auto* header = find<IndexHeaderView>();
    auto* grid = find<WaterfallView>();
    // The day's eight, and an app's, which a later answer brings.
    constexpr int kCards = 9;
    ASSERT_TRUE(waitUntil([&] { return header->items().size() == 3 && grid->numberOfCells() == kCards; }));
    // Kept to show later that paging the header sideways does not move the grid.
    const QRectF firstCard = grid->rectForCell(0);
    EXPECT_TRUE(waitUntil(picturesHaveCome));
    takePicture("home");

    tap(header->items()[0].en_desc);
    ASSERT_TRUE(isOn<DailySentenseViewController>());
    EXPECT_TRUE(sees("March 10"));
    takePicture("home-daily");
    tap("整句发音");
    EXPECT_TRUE(server.waitForRequests("/dictvoice"));
    press(Qt::Key_Escape);

    waitForRest();
    drag({280, 80}, {60, 80});
    waitFor(header->items()[1].en_desc);
    EXPECT_EQ(grid->rectForCell(0), firstCard);
    tap(grid->cellAt(1));
    ASSERT_TRUE(isOn<KemlinSimpleWebviewController>());
    EXPECT_TRUE(waitUntil([] { return find<WebView>()->isLoaded(); }));
    takePicture("home-article");
    press(Qt::Key_Escape);

    waitForRest();
    press(Qt::Key_End);
    waitForRest();
    // Dragging on past the end is what loads the older day.
    drag({160, 400}, {160, 250});
    ASSERT_TRUE(waitUntil([&] { return grid->numberOfCells() > kCards; }));
    waitForRest();
    // Scrolling down has hidden the search prompt and the status bar; a short drag back of 60
    // points brings the prompt up again.
    EXPECT_FALSE(sees(kPrompt));
    EXPECT_EQ(app->window().visibleScreen()->statusBarStyle(), StatusBarStyle::Hidden);
    drag({160, 200}, {160, 260});
    waitFor(kPrompt);
    takePicture("home-floating");
    tap("回到顶部");
    waitForRest();
    EXPECT_EQ(grid->contentOffset().y(), 0);
    // At the top the floating bar must be gone, not just out of sight.
    EXPECT_EQ(find<IndexQueryInputView>(), nullptr);
}

TEST_F(Home, OnlyWebAddressesLeaveTheApp)
{
    const SystemOpener desktop;
    ScriptedFeed script(server);
    // The tag asks for the address to be opened outside, but it does not help an smb address, and
    // a file address is refused too.
    script.answer(kToday, {entry("program", "article", {{"url", "smb://host/run.desktop?tag=external"}}),
                           entry("file", "article", {{"url", "file://localhost/etc/passwd"}}),
                           entry("outside", "article", {{"url", "https://example.org/?tag=external"}})});
    // With automatic updates off, the pull-down alone brings the cards, and its notice tells when
    // they are there.
    DictSettings::sharedInstance().autoUpdateHomepage.set(false);
    launch();
    pullDown();
    waitFor("加载了3条信息");
    for (const char* card : {"program", "file", "outside"})
        tap(card);
    EXPECT_EQ(desktop.opened(), QStringList{"https://example.org/?tag=external"});
    EXPECT_TRUE(isOn<IndexContainerViewController>());
}

TEST_F(Home, ACardMayNameAWordButNoCard)
{
    ScriptedFeed script(server);
    // This card's address names the card itself; following it would lead round in a circle.
    script.answer(kToday, {entry("round", "article", {{"url", "kldictinfoline://round"}}),
                           entry("word", "article", {{"url", "dictapi://lighthouse"}})});
    launch();
    tap("round");
    waitFor("无法打开这个链接");
    EXPECT_TRUE(isOn<IndexContainerViewController>());
    tap("word");
    EXPECT_TRUE(isOn<DictResultViewController>());
}

TEST_F(Home, TheFeedComesWithTheFirstServerAndStaysWithoutIt)
{
    // Must come before launch, so that the app starts without a server.
    qunsetenv("KEMLIN_SERVER");
    ScriptedFeed script(server);
    script.answer(kToday, {entry("fresh")});
    launch();
    waitFor(kPackagedSentence);
    // Setting the address is enough to load the feed, with no pull-down. Removing it later must
    // not take the cards away.
    Servers::setAddress(Server::Dictionary, server.address());
    waitFor("fresh");
    Servers::setAddress(Server::Dictionary, {});
    waitForRest();
    EXPECT_TRUE(sees("fresh"));
}

TEST_F(Home, APageLearnsOfItsItemOnlyWhenTheItemSaysSoAndNeverAtAnotherOrigin)
{
    // The same server under another host name, which to a browser is a different origin.
    const QString elsewhere = server.address().replace("127.0.0.1", "localhost");
    server.route("/page", [](const standin::Request&) {
        return standin::Reply::html(
            "<script>function told() { const item = window.kemlinItem;"
            "return item ? [item.id, item.version, item.commonParam.split('=')[0]].join() : '' }"
            "</script>");
    });
    launch();
    auto* home = dynamic_cast<IndexContainerViewController*>(Window::shared()->visibleScreen());
    // An empty string means that the page found no item; "no answer" stands for a result that was
    // no string, so the two cannot be confused.
    const auto toldAt = [](const QString& address) {
        EXPECT_TRUE(isOn<KemlinSimpleWebviewController>());
        auto* page = find<WebView>();
        EXPECT_TRUE(waitUntil([&] { return page->isLoaded() && page->url() == QUrl(address); }));
        return answerOf<QJsonValue>([&](auto done) { page->call(page, "told", {}, done); }).toString("no answer");
    };
    const auto open = [&](const QString& address, bool injectJS) {
        home->processPushInfo({.item_id = "it's", .target_url = address, .version = 7, .injectJS = injectJS});
        return toldAt(address);
    };
    // The apostrophe in the id checks that it survives the way into the page's script.
    EXPECT_EQ(open(server.address() + "/page?1", true), "it's,7,&client");
    // The same view moves on to the other origin, and the item must not go with it.
    find<WebView>()->loadUrl(elsewhere + "/page?2");
    EXPECT_EQ(toldAt(elsewhere + "/page?2"), "");
    EXPECT_EQ(open(elsewhere + "/page?3", true), "");
    EXPECT_EQ(open(server.address() + "/page?4", false), "");
}

TEST_F(Home, APushedSentenceComesFirstAndTakesOverAnOpenPage)
{
    ScriptedFeed script(server);
    script.answer(kToday,
                  {entry("pushed", "adv_daily",
                         {{"url", server.address() + "/feed/articles/0"}, {"voice", "x"}, {"voice_size", 35}})});
    // Keeps the scripted feed from loading by itself, so the pushed sentence is not there before
    // the link names it.
    DictSettings::sharedInstance().autoUpdateHomepage.set(false);
    launch();
    tap(kPackagedSentence);
    waitForRest();
    // The packaged sentence has nothing more to show, so the hint is absent; the pushed one has an
    // article behind it.
    EXPECT_FALSE(sees("上滑更多精彩"));

    // The sentence page is still open and has to switch to the pushed item.
    app->open("kldictinfoline://pushed");
    waitFor("整句发音(35 KB)");
    tap("上滑更多精彩");
    waitUntilGone("pushed");
    waitForRest();
    // A slow finger drag downwards leads from the article back to the sentence.
    drag({160, 200}, {160, 400}, 400ms, Hand::Finger);
    waitFor("pushed");
    press(Qt::Key_Escape);
    ASSERT_TRUE(isOn<IndexContainerViewController>());
    EXPECT_EQ(find<WaterfallView>()->cellAt(0)->accessibleName(), "pushed");

    app->open("kldictinfoline://unknown");
    waitFor("这条消息暂时无法打开");
}

TEST_F(OfflineHome, TheHeaderKeepsItsPagesInOrderAndDropsTheSlidesOfAnotherDay)
{
    launch();
    auto* header = find<IndexHeaderView>();
    // Hands the header one parsed item directly, without feed or server, and returns its page ids
    // in order. The style and day must parse, as the result is dereferenced unchecked.
    const auto pagesAfter = [&](const QString& id, const QString& style, const QString& day) {
        header->updateHeaderViewWithItem(*FeedFormat::parseItem(entry(id, style), day));
        QStringList ids;
        for (const IndexDataItem& item : header->items())
            ids.append(item.item_id);
        return ids.join(' ');
    };
    EXPECT_EQ(pagesAfter("sentence", "daily", kYesterday), "sentence");
    EXPECT_EQ(pagesAfter("third", "3rdframe", kYesterday), "sentence third");
    // The second slide goes before the third although it arrives later, and sending it again adds
    // no page.
    EXPECT_EQ(pagesAfter("second", "2ndframe", kYesterday), "sentence second third");
    EXPECT_EQ(pagesAfter("second", "2ndframe", kYesterday), "sentence second third");
    press(Qt::Key_Right);
    waitFor("second");
    // A sentence of a new day drops the old sentence and both slides. The header stood on a page
    // that is now gone, so it has to show the new one.
    EXPECT_EQ(pagesAfter("fresh", "daily", kToday), "fresh");
    EXPECT_TRUE(sees("fresh"));
}

} // namespace
