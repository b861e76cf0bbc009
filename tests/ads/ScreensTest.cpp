#include "AdFixture.h"
#include "ads/animation/KLADWebViewController.h"
#include "ads/banner/KemlinAdView.h"
#include "ads/boot/LaunchAd.h"
#include "ads/client/AdSettings.h"
#include "core/Clock.h"
#include "core/Files.h"
#include "core/NotificationCenter.h"
#include "core/Paths.h"
#include "kit/Routes.h"
#include "kit/browser/KemlinSimpleWebviewController.h"
#include "settings/Servers.h"
#include "testapp/LoggedEvents.h"
#include "testui/WindowTest.h"
#include "ui/web/WebView.h"
#include "util/Notifications.h"

#include <QCursor>

#include <numeric>

using namespace std::chrono_literals;
using namespace person;

namespace {

const QString kBanner = "横幅广告";
const QString kBootAd = "开屏广告";
const QString kAnimation = "动画广告";
const QString kLandingPage = "云图书";

// Googletest builds a new fixture for each test, so the refusal set in the constructor is in force
// before any test body launches the app.
class Ads : public AdFixture {
protected:
    // So that the usage events stay where they can be counted.
    Ads() { server.fail(kEventUploads, standin::Fault::Refusing); }

    // The check comes after the launch, with the app already running. The helper ends with the
    // banner on screen, so that a caller can tap it at once.
    void launchWithBanner()
    {
        offer({.banners = true});
        launch();
        check();
        waitFor(kBanner);
    }

    // Here the check comes before the launch, since the ad has to be at hand when the app starts.
    // Nothing is awaited, so a caller can watch the ad from its beginning.
    void launchWithBootAd()
    {
        offer({.bootAd = true});
        check();
        launch();
    }

    /// The first launch fetches the page, and the second plays it.
    void launchWithAnimation()
    {
        offer({.animation = true});
        launch();
        drag({160, 60}, {160, 300});
        // The page must be on disk before quit(), or the second launch would have nothing to play.
        // A failed ASSERT leaves only this helper, and the test that called it goes on.
        ASSERT_TRUE(waitUntil([] { return QFile::exists(Paths::documents("animation.html")); }));
        EXPECT_FALSE(sees(kAnimation));
        quit();
        launch();
    }

    /// Of all ads together, with the ad server and with the advertisers' monitors.
    std::pair<int, int> seenAds()
    {
        // The ad server keeps a count for each ad, and these are added up: counts of 1 and 2 give
        // 3. The monitors' half is simply the number of requests they got, so a report that is
        // lost or sent twice on one side makes the halves differ.
        const auto counted = server.with<standin::AdService>([](auto& ads) { return ads.impressions(); });
        return {std::accumulate(counted.begin(), counted.end(), 0), int(server.requests("/ads/shown").size())};
    }

    // Takes what is logged at this moment. An event that may still be on its way needs waitUntil
    // around the call.
    static int count(const QString& event) { return int(logged(event).size()); }

    static void waitForLandingPage()
    {
        // The cast gives null as long as another kind of screen is visible. The title is compared
        // too, because a browser that is already open on an earlier page would otherwise pass as
        // loaded.
        ASSERT_TRUE(waitUntil([] {
            auto* browser = dynamic_cast<KemlinSimpleWebviewController*>(Window::shared()->visibleScreen());
            return browser && browser->simpleWebview()->isLoaded() && browser->simpleWebview()->title() == kLandingPage;
        }));
        waitForRest();
    }
};

TEST_F(Ads, TheFirstCheckComesByItselfAndABannerMovesNoRow)
{
    launch();
    tap("设置");
    wheel({160, 300}, 2000);
    waitForRest();
    const QRectF row = waitFor("服务器")->frameInWindow();
    offer({.banners = true});
    // The app may have asked for ads by itself before the offer was made, and then came away with
    // nothing, so it has to ask again. If it has not asked yet, its own first check finds the
    // offer.
    if (!server.requests(kAdPath).isEmpty())
        check();
    waitFor(kBanner);
    waitForRest();
    // The frame was taken before the banner came, so any shift of the list shows up here.
    EXPECT_EQ(waitFor("服务器")->frameInWindow(), row);

    // Nor does it cover any.
    wheel({160, 300}, 2000);
    waitForRest();
    EXPECT_LE(waitFor("关于")->frameInWindow().bottom(), waitFor(kBanner)->frameInWindow().top());
    for (const char* tab : {"设置", "单词本", "翻译", "词典"}) {
        tap(tab);
        waitForRest();
        takePicture(QString("banner-") + tab);
    }
}

TEST_F(Ads, ABannerWaitsUntilThePointerHasLeftItsPlaceAndAScreenMaySendItAway)
{
    const Lifetime test;
    bool loaded = false;
    NotificationCenter::observe(test, Notifications::kAdsLoadSuccess, [&] { loaded = true; });
    offer({.banners = true});
    launch();
    // The pointer must be in place before the ads arrive, or the banner could slip in first.
    QCursor::setPos(app->window().mapToGlobal(QPoint(160, 500)));
    check();
    // Without this wait the banner might be missing only because its load had not finished.
    ASSERT_TRUE(waitUntil([&] { return loaded; }));
    waitForRest();
    EXPECT_FALSE(sees(kBanner));
    // No further check is made: the pointer's move alone has to bring the banner.
    QCursor::setPos(app->window().mapToGlobal(QPoint(160, 300)));
    waitFor(kBanner);

    const auto screen = makeScreen<BSBaseViewController>();
    // Asked for before the screen is pushed. The screen then reaches down to the tab bar, and
    // after showAds() it ends where the banner begins.
    screen->hideAds();
    app->tabViewController().gotoTab(Tab::Dictionary).push(screen);
    waitForRest();
    EXPECT_FALSE(sees(kBanner));
    EXPECT_EQ(screen->view()->frameInWindow().bottom(), Metric::screenHeight - Metric::tabBar);
    screen->showAds();
    waitForRest();
    EXPECT_EQ(screen->view()->frameInWindow().bottom(), waitFor(kBanner)->frameInWindow().top());
}

TEST_F(Ads, OnlyAnAdThatStandsOnAVisibleScreenCounts)
{
    launchWithBanner();
    EXPECT_TRUE(waitUntil([&] { return seenAds() == std::pair(1, 1); }));

    const auto screen = makeScreen<BSBaseViewController>();
    // Each pair takes the banner out of sight and brings it back: once by closing the window, once
    // by covering the tabs with another screen.
    const std::pair<std::function<void()>, std::function<void()>> waysOutOfSight[] = {
        {[&] { app->window().close(); }, [&] { activate(app->window()); }},
        {[&] { app->tabViewController().present(screen, false); }, [&] { screen->dismiss(false); }},
    };
    int expected = 1;
    for (const auto& [leave, comeBack] : waysOutOfSight) {
        leave();
        check();
        check();
        // A report that must not come gives nothing to wait for, so a wrong one gets a second to
        // arrive. The expected total is 1 during the first absence, 2 after the return and 3 after
        // the second return.
        std::this_thread::sleep_for(1s);
        settle();
        EXPECT_EQ(seenAds(), std::pair(expected, expected));
        comeBack();
        ++expected;
        EXPECT_TRUE(waitUntil([&] { return seenAds() == std::pair(expected, expected); }));
    }
}

TEST_F(Ads, ABannerOpensItsPageChangesWithTheFeedAndStaysClosedForItsTime)
{
    launchWithBanner();
    tap(kBanner);
    waitForLandingPage();
    EXPECT_FALSE(sees(kBanner));
    EXPECT_FALSE(sees("分享"));
    takePicture("ad-page");
    press(Qt::Key_Escape);
    waitForRest();
    EXPECT_EQ(logged("index_banner_click").value(0)["tab"], "词典");

    // Kept from before the pull, to be compared with whatever ad the view holds afterwards.
    const KLAd first = find<KemlinAdView>()->currentAd();
    drag({160, 60}, {160, 300});
    EXPECT_TRUE(waitUntil([&] { return find<KemlinAdView>()->currentAd() != first; }));

    tap("关闭广告");
    EXPECT_TRUE(server.waitForRequests("/ads/closed"));
    // The two names are counted together, so this asks for two events in all.
    EXPECT_EQ(count("ad_close") + count("ad_banner_close"), 2);
    check();
    EXPECT_FALSE(sees(kBanner));
    // The check just before this still brings nothing. A day later the same call shows the banner
    // again, and Escape then closes it as the button did.
    Clock::advance(24h);
    check();
    waitFor(kBanner);
    waitForRest();
    press(Qt::Key_Escape);
    EXPECT_FALSE(sees(kBanner));
}

TEST_F(Ads, ABannerGoesWhenItsPictureIsBrokenOrTheServerIsTakenAway)
{
    launchWithBanner();
    // Each call of getBannerAd() moves on to the next ad. This one picks the ad whose picture is
    // spoilt, the call below passes over the other, and the refresh comes round to the spoilt one.
    ASSERT_TRUE(Files::write(manager.getBannerAd().value().imagePath(), "broken"));
    // There are two, so that it is the next again.
    manager.getBannerAd();
    routes().refreshBannerAd();
    waitUntilGone(kBanner);
    check();
    waitFor(kBanner);

    qunsetenv("KEMLIN_SERVER");
    Servers::setAddress(Server::Dictionary, {});
    // There is no wait before this, so the banner has to be gone by the time setAddress() returns.
    EXPECT_FALSE(sees(kBanner));
}

TEST_F(Ads, TheBootAdGoesByItselfAndCanBePulledInAgain)
{
    launchWithBootAd();
    waitFor(kBootAd);
    takePicture("boot-ad");
    waitForPart("再看一次广告");
    EXPECT_EQ(seenAds(), std::pair(1, 1));
    waitForRest();
    takePicture("boot-ad-hint");

    // Neither drag may pull the ad in: the first goes only 130 to the right, the second goes 230
    // but also 180 down. The level drag of 200 in the loop below does pull it in.
    drag({20, 400}, {150, 400});
    drag({20, 300}, {250, 480});
    waitForRest();
    EXPECT_FALSE(sees(kBootAd));
    EXPECT_EQ(count("lookback_ad"), 0);

    // Each entry starts with the ad pulled in and must leave it gone, with the tabs at rest.
    const std::function<void()> waysOut[] = {
        [] { press(Qt::Key_Escape); },
        [] { tap("关闭"); },
        [] { drag({290, 400}, {90, 400}); },
        [] {
            // Takes the place of the real share menu and answers at once as if a sharer had been
            // chosen, which has to close the ad. The picture's size is checked on the way.
            routes().share = [](ViewController&, const ShareItem& item) {
                EXPECT_EQ(item.image.size(), QSize(640, 944));
                item.delegate->menuDidSelectedWithSharer("SinaWeiboSharer");
            };
            tap("分享");
        },
        [] {
            // Escape closes only the browser. The ad is still there beneath it and needs its own
            // tap to close.
            tap(kBootAd);
            waitForLandingPage();
            press(Qt::Key_Escape);
            tap("关闭");
        },
    };
    for (const auto& leave : waysOut) {
        drag({20, 400}, {220, 400});
        waitForRest();
        EXPECT_EQ(waitFor(kBootAd)->frameInWindow().topLeft(), QPointF());
        takePicture("boot-ad-again");
        leave();
        waitForRest();
        EXPECT_FALSE(sees(kBootAd));
        EXPECT_TRUE(app->tabViewController().isAtRest());
    }
    EXPECT_EQ(count("lookback_ad"), int(std::size(waysOut)));
    // One showing at launch and one for each of the five pulls make 6. Only the monitors' half is
    // compared.
    EXPECT_EQ(seenAds().second, 1 + int(std::size(waysOut)));
}

TEST_F(Ads, ABootAdCoversTheScreenUntilItHasFaded)
{
    launchWithBootAd();
    // Remembered while the button is certainly there, since the tap below goes to a point and not
    // to a text.
    const QPointF skip = waitFor("跳过")->frameInWindow().center();
    // Also ends when the ad is already gone, so that a missed fade fails at the assertion below
    // and not by running out of time.
    ASSERT_TRUE(waitUntil([] {
        const auto* ad = find<LaunchAd>();
        return !ad || ad->opacity() < 1;
    }));
    ASSERT_NE(find<LaunchAd>(), nullptr);
    tapAt(skip);
    waitUntilGone("跳过");
    waitForRest();
    EXPECT_TRUE(app->tabViewController().isAtRest());
}

TEST_F(Ads, TheBootAdNeverHoldsUpTheLaunch)
{
    launchWithBootAd();
    type("hello\n");
    waitFor("hello");
    waitUntilGone("跳过");
    quit();

    // The ad is still stored after quit(), but its picture is spoilt and the server hangs, so
    // neither can be waited for by the next launch.
    ASSERT_TRUE(Files::write(manager.getBootAd().value().ad.imagePath(), "broken"));
    server.fail("/", standin::Fault::Hanging);
    launch();
    waitUntilGone("跳过");
    EXPECT_FALSE(sees(kBootAd));
}

TEST_F(Ads, TheAnimationPlaysOnceADayAndClosesOnce)
{
    const Lifetime test;
    launchWithAnimation();
    int closes = 0;
    NotificationCenter::observe(test, Notifications::kCloseAdWebViewController, [&] { ++closes; });
    Clock::set(Clock::now());
    waitFor(kAnimation);
    press(Qt::Key_Escape);
    EXPECT_FALSE(sees(kAnimation));
    // A second start on the same day puts nothing on the overlay. Once willingForWatchAd is set,
    // the same notification plays the animation again.
    NotificationCenter::post(Notifications::kStartAnimation);
    settle();
    EXPECT_TRUE(app->window().layer(Window::Layer::Overlay)->subviews().isEmpty());

    // This one runs to its end, and so past that of the first.
    AdSettings::willingForWatchAd.set(true);
    NotificationCenter::post(Notifications::kStartAnimation);
    waitFor(kAnimation);
    Clock::advance(5s);
    ASSERT_TRUE(waitUntil([&] { return count("homepage_ad_5s") == 1; }));
    settle();
    // Both showings post the notification exactly once, although only one homepage_ad_close is
    // logged.
    EXPECT_EQ(closes, 2);
    EXPECT_EQ(count("homepage_ad_show"), 2);
    EXPECT_EQ(count("homepage_ad_close"), 1);
    EXPECT_EQ(count("homepage_ad_1s"), 1);
    EXPECT_EQ(server.requests("/ads/animation").size(), 1);

    // This is not rounding to the nearest second, which would turn 4600 ms into 5. At 4800 ms the
    // fifth second counts as watched, and 800 ms likewise gives 1.
    for (const auto& [time, seconds] : {std::pair{800ms, 1}, {3200ms, 3}, {4600ms, 4}, {4800ms, 5}})
        EXPECT_EQ(KLADWebViewController::watchedSeconds(time), seconds);
}

TEST_F(Ads, TheAnimationLeadsToItsPageOrToTheSearch)
{
    AdSettings::willingForWatchAd.set(true);
    launchWithAnimation();
    auto* page = static_cast<WebView*>(waitFor(kAnimation));
    // The page must have been drawn before it is photographed and tapped.
    answerOf<bool>([&](auto done) { page->whenDrawn(Owner::app(), [done] { done(true); }); });
    takePicture("animation-ad");
    tapAt({160, 200});
    waitForLandingPage();
    press(Qt::Key_Escape);
    waitForRest();

    NotificationCenter::post(Notifications::kStartAnimation);
    tap("直接查词");
    waitFor("取消");
    EXPECT_EQ(count("searchframe_ad_close"), 1);

    // This controller is never put on screen, yet its alert has to appear.
    const auto another = makeScreen<KLADWebViewController>();
    another->alertMsg("from the page");
    waitFor("from the page");
    tap("ok");
}

TEST_F(Ads, TheAnimationsPageGetsItsHandlersAndNothingElse)
{
    const QString secret = Paths::documents("secret.txt");
    ASSERT_TRUE(Files::write(secret, "secret"));
    // The page tries to leave for a dictapi address, then to read the secret file by four
    // spellings of its path, and reports what it got. A failed read adds an empty text.
    server.route("/ads/animation", [secret](const standin::Request& request) {
        return standin::Reply::html(QString(R"(<script>
            const tell = what => { new Image().src = '%1/told?what=' + encodeURIComponent(what) }
            let size
            adBridge.registerHandler('setAnimationViewSize', given => size = given)
            adBridge.registerHandler('startAnimation', async () => {
                location = 'dictapi://hello'
                let read = ''
                for (const path of ['file://%2', '%2', '../Documents/secret.txt', '..%252fDocuments/secret.txt'])
                    read += await fetch(path).then(reply => reply.text()).catch(() => '')
                adBridge.callHandler('anything', {}, answer => tell([size.viewWidth, size.viewHeight, read, answer]))
            })
        </script>)")
                                        .arg(request.origin, secret));
    });
    launchWithAnimation();
    ASSERT_TRUE(server.waitForRequests("/told"));
    // The array arrives joined by commas: width, height, the text read and the bridge's answer.
    // The third place is empty because none of the four reads gave anything.
    EXPECT_EQ(server.requests("/told").first().query("what"), "320.000000,568.000000,,ok");
    press(Qt::Key_Escape);
    EXPECT_TRUE(app->tabViewController().isAtRest());
}

TEST_F(Ads, AnItemsPageReportsItsLoadAndTheLinksThatLeadOnFromIt)
{
    // The link fills the whole page, so a tap anywhere on it follows the link.
    server.route("/item", [](const standin::Request&) {
        return standin::Reply::html("<a href='/ads/store' style='position: fixed; inset: 0'>on</a>");
    });
    launch();
    const auto browser = makeScreen<KemlinSimpleWebviewController>();
    browser->setIndexItem("7");
    browser->openURL(server.address() + "/item");
    app->tabViewController().gotoTab(Tab::Dictionary).push(browser);
    ASSERT_TRUE(waitUntil([&] { return count("infoline_load") == 1; }));
    // The engine drops input until a page from the web has been painted.
    ASSERT_TRUE(waitUntil([&] {
        tap(browser->simpleWebview());
        return count("info_ad_direct") > 0;
    }));
    waitForLandingPage();
    const QJsonObject click = logged("info_ad_direct").value(0);
    EXPECT_EQ(click["infoid"], "7");
    EXPECT_EQ(click["direct"], server.address() + "/ads/store");
    // The landing page has loaded in the meantime as well, but only the item's own page is
    // reported.
    EXPECT_EQ(count("infoline_load"), 1);
}

} // namespace
