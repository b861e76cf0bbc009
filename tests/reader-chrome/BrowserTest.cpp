/*
 * Drives the reader's web browser against a small local server, with real taps and drags. The
 * constructor serves two pages whose whole area is one link, so a tap anywhere on them leads on:
 * from the first page to the second, and from there to an app store address. The titles are the
 * paths, which is how waitForPage knows which page has arrived. The browser counts as closed when
 * the screen that was visible before it, kept in below, is visible again.
 */
#include "readerchrome/browser/CustomWebViewController.h"

#include "books/MSSettings.h"
#include "readerchrome/skin/NRSkinManager.h"
#include "testsupport/TestServer.h"
#include "testui/WindowTest.h"
#include "ui/controls/Control.h"
#include "ui/controls/Spinner.h"
#include "ui/web/WebView.h"

#include <QClipboard>
#include <QGuiApplication>

using namespace person;

namespace {

class ReaderBrowser : public WindowTest {
protected:
    ReaderBrowser()
    {
        blankView();
        below = window.visibleScreen();
        servePage("/one", "<a href='/two' style='display:block;height:3000px'>灯塔 lighthouse</a>");
        servePage("/two", "<a href='https://itunes.apple.com/app' style='display:block;height:400px'>app</a>");
    }

    void servePage(const QString& path, const QString& body)
    {
        // The handler runs long after this call has returned, so it keeps its own copies of path
        // and body.
        server.route(path, [=](auto&) { return standin::Reply::html("<title>" + path + "</title>" + body); });
    }

    static void waitForPage(const QString& path)
    {
        // A loaded page need not be painted yet. Waiting for the title, then for the drawing, then
        // for rest keeps taps and pictures from meeting the page before it.
        waitForRest();
        ASSERT_TRUE(waitUntil([&] { return find<WebView>()->isLoaded() && find<WebView>()->title() == path; }));
        answerOf<bool>([](auto done) { find<WebView>()->whenDrawn(Owner::app(), [done] { done(true); }); });
        waitForRest();
    }

    static bool isEnabled(const QString& name) { return static_cast<Control*>(waitFor(name))->isEnabled(); }

    TestServer server;
    ViewController* below;
};

TEST_F(ReaderBrowser, FollowsLinksCopiesItsAddressAndClosesAtTheAppStore)
{
    // An app store address given at the start opens no browser at all.
    CustomWebViewController::showInContext(below, QUrl("https://itunes.apple.com/app"));
    EXPECT_EQ(window.visibleScreen(), below);

    CustomWebViewController::showInContext(below, server.url("/one"));
    waitForPage("/one");
    EXPECT_FALSE(isEnabled("后退") || isEnabled("前进"));
    tap("更多");
    tap("复制链接");
    waitFor("已复制至剪切板");
    EXPECT_EQ(QGuiApplication::clipboard()->text(), server.url("/one").toString());
    takePicture("browser");

    // The link is a block 3000 points high, so this point lies on it.
    tapAt({160, 150});
    waitForPage("/two");
    EXPECT_TRUE(isEnabled("后退"));
    // Here the same tap follows the app store link, and the browser closes instead of loading it.
    tapAt({160, 150});
    EXPECT_TRUE(waitUntil([&] { return window.visibleScreen() == below; }));
}

TEST_F(ReaderBrowser, AFailedPageStopsWaitingAndCanBeLoadedAgain)
{
    MSSettings::setValueForNight(true);
    NRSkinManager::sharedManager().changeSkin(NRSkinManager::kNight);
    server.fail("/one", standin::Fault::Dropping);
    // Without a screen to start from, the browser still opens, and closing it leads back to the
    // one that was visible.
    CustomWebViewController::showInContext(nullptr, server.url("/one"));
    waitFor("重新加载");
    EXPECT_FALSE(find<Spinner>());
    takePicture("browser-failed-night");
    // The server must answer again before the button is tapped, or the second attempt would fail
    // like the first.
    server.heal();
    tap("重新加载");
    waitForPage("/one");
    EXPECT_FALSE(sees("重新加载"));
    tap("关闭");
    EXPECT_EQ(window.visibleScreen(), below);
}

TEST_F(ReaderBrowser, OnlyALongPullFromThePagesTopClosesIt)
{
    const auto pull = [](double from, double to) {
        drag({160, from}, {160, to}, std::chrono::milliseconds(400), Hand::Finger);
        waitForRest();
    };
    CustomWebViewController::showInContext(below, server.url("/one"));
    waitForPage("/one");
    // 80 points from the top are too short to close. The next pull goes upwards and scrolls the
    // page by its height of 3000.
    pull(100, 180);
    pull(400, 300);
    ASSERT_TRUE(waitUntil([] { return find<WebView>()->scrollOffset() > 0; }));
    // Long enough to close, but it starts on a scrolled page, so it brings the page back to its
    // top and no more.
    pull(100, 500);
    ASSERT_NE(window.visibleScreen(), below);
    ASSERT_TRUE(waitUntil([] { return find<WebView>()->scrollOffset() == 0; }));
    // From the top, 200 points suffice.
    pull(100, 300);
    EXPECT_EQ(window.visibleScreen(), below);
}

} // namespace
