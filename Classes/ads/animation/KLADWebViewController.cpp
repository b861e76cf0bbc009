/*
 * Fetches the page of an animation ad ahead of time and plays it in a layer over the whole window.
 * A feed answer yields a plan, the plan a download, and the page waits in a file until the start
 * notification. Then the page is mounted transparent, shown once loaded, and faded out after a
 * fixed time. Buttons, keys, links, failures and timers all end in quitAndPostNotification(),
 * which takes the page down and tells the rest of the app why. A set adStartDate_ means playing; a
 * webView_ without it means still loading.
 */
#include "ads/animation/KLADWebViewController.h"

#include "ads/AdParts.h"
#include "ads/animation/AnimationPage.h"
#include "ads/client/AdQueue.h"
#include "ads/client/AdSettings.h"
#include "core/Clock.h"
#include "core/Files.h"
#include "core/Http.h"
#include "core/NotificationCenter.h"
#include "core/Paths.h"
#include "core/Reachability.h"
#include "settings/Servers.h"
#include "stats/DictStatistics.h"
#include "ui/screens/Alert.h"
#include "ui/screens/Window.h"
#include "ui/view/Animation.h"
#include "util/Notifications.h"

using namespace std::chrono_literals;
using Notifications::kCloseAdWebViewController;

namespace {

constexpr auto kPlayTime = 4360ms;
// Together with kPlayTime this makes 5000 ms from start to close.
constexpr Timing kFadeOut{640ms, QEasingCurve::Linear};
/// A page that takes longer would no longer be part of the launch.
constexpr auto kLongestLoad = 15s;
// 4 MiB, or 4194304 bytes.
constexpr qint64 kLargestPage = 4 << 20;

const Setting<QDateTime> lastPlay{"LastPlayDateStrUserDefaultKey"};

QString pagePath()
{
    return Paths::documents("animation.html");
}

/// Empty when there is none. A file that is no text is deleted, so that it is fetched again.
QString readPage()
{
    const QString html = Http::Response{.body = Files::read(pagePath()).value_or(QByteArray())}.text();
    if (html.isEmpty())
        Files::remove(pagePath());
    return html;
}

bool isDue()
{
    const auto plan = AdWebViewShowStrategy::loadStrategyFromLocal();
    // Compares calendar days in local time, not 24 hours: an ad played at 23:59 may play again at
    // 00:01.
    const bool playedToday = lastPlay.isSet() && Clock::local(lastPlay().toMSecsSinceEpoch()).date() == Clock::today();
    // A user willing to watch ads gets the page whatever its dates and however often it has
    // played. For others the plan must be in its dates and not yet played today.
    return !plan.htmlUrl.isEmpty() && (AdSettings::willingForWatchAd() || (plan.isPlayDate() && !playedToday));
}

} // namespace

KLADWebViewController::KLADWebViewController()
{
    setNavigationBarHidden(true);
    setHidesTabBar(true);
    NotificationCenter::observe(this, Notifications::kStartAnimation, [this] { startLoadAndPlayHTMLAnimation(); });
}

void KLADWebViewController::viewDidLoad()
{
    frameView()->setBackgroundColor(Color::clear);
    view()->addSubview(AdParts::makeCornerButton("关闭", [this] { goBack(); }));
    View* mark = AdParts::makeMark();
    view()->addSubview(mark);
    mark->setOrigin({Metric::margin, Metric::statusBar + 14});

    // The way on for those who came to look something up.
    View* bar = view()->add();
    bar->setFrame(Metric::margin, Metric::screenHeight - Metric::tabBar - Metric::row - Metric::margin,
                  Metric::screenWidth - 2 * Metric::margin, Metric::row);
    bar->setBackdrop({.fill = Color::card, .radius = Metric::row / 2, .shadow = Shadows::roundButton});
    auto* query = bar->add<Button>("直接查词", Button::Kind::Plain, [this] {
        closeByButton("searchframe_ad_close", Notifications::kQueryWordButtonClicked);
    });
    query->setPicture(Picture::icon("search", 18, Color::secondary));
    query->setTitleColor(Color::quiet);
    query->setContentAlignment(Qt::AlignLeft);
    query->setFrame(Metric::margin, 0, bar->width() - 2 * Metric::margin - Metric::row, Metric::row);
    auto* camera = bar->add<Button>(Picture::icon("camera"), "拍照查词", [this] {
        closeByButton("searchframe_ad_close", Notifications::kCameraButtonClicked);
    });
    camera->setFrame(bar->width() - Metric::row - 6, 0, Metric::row, Metric::row);
}

void KLADWebViewController::alertMsg(const QString& text)
{
    Alert::show(this, text, {}, {{"ok", Choice::Role::Default}});
}

// ---- The plan and its page

void KLADWebViewController::setStrategyWithJsonString(const QByteArray& feedAnswer)
{
    const auto parse = [feedAnswer] { return AdWebViewShowStrategy::paraseToStrategyWithJson(feedAnswer); };
    adQueue().run(this, parse, [this](const std::optional<AdWebViewShowStrategy>& strategy) {
        // The same plan is fetched again if its file is gone, which is how a page deleted by
        // readPage() or lost to a failed download comes back.
        if (!strategy || (*strategy == AdWebViewShowStrategy::loadStrategyFromLocal() && QFile::exists(pagePath())))
            return;
        strategy->saveStrategy();
        downloadAndSaveHtml(strategy->htmlUrl);
    });
}

void KLADWebViewController::downloadAndSaveHtml(const QUrl& url)
{
    if (!Reachability::isConnected())
        return;
    // Ends the wait for an earlier download, whose late answer could otherwise put the former
    // plan's page in the file.
    download_.renewLifetime();
    // The old page goes before the request is sent, so a failed download leaves no page rather
    // than one that does not match the saved plan.
    adQueue().post([] { Files::remove(pagePath()); });
    Http::send(download_, {.url = url, .cookies = false, .maxBytes = kLargestPage},
               [this](const Http::Response& response) {
                   if (!response.ok() || response.text().isEmpty())
                       return;
                   adQueue().post([page = response.body] { Files::write(pagePath(), page); });
                   // A page that is still loading belongs to the former plan.
                   if (!adStartDate_)
                       quitAndPostNotification(kCloseAdWebViewController);
               });
}

// ---- Playing

void KLADWebViewController::startLoadAndPlayHTMLAnimation()
{
    // A webView_ means that an ad is loading or playing, and a second start is then ignored.
    if (webView_ || !Servers::isConfigured() || !isDue())
        return;
    // While the file is being read there is no webView_ yet, so a second start gets this far.
    // Renewing drops the first read, and only one page is mounted.
    showing_.renewLifetime();
    adQueue().run(showing_, readPage, [this](const QString& html) {
        if (!html.isEmpty())
            mountHtml(html);
    });
}

// Transparent until it plays, since a hidden page does not load.
void KLADWebViewController::mountHtml(const QString& html)
{
    frameView()->setAlpha(0);
    frameView()->setHidden(false);
    // Until play() turns this on again, taps must reach the screen beneath the transparent layer.
    frameView()->userInteractionEnabled = false;
    Window::shared()->layer(Window::Layer::Overlay)->addSubview(frameView());
    webView_ = new AnimationPage(html);
    view()->insertSubviewAtBack(webView_);
    webView_->fillSuperview();

    // Does nothing once the ad plays, so the load timer, which keeps running, cannot cut it short.
    const auto giveUp = [this] {
        if (!adStartDate_)
            quitAndPostNotification(kCloseAdWebViewController);
    };
    MainQueue::after(showing_, kLongestLoad, giveUp);
    webView_->onLoadFailed = giveUp;
    // A second finished load during play takes the giveUp branch, which then has no effect, so the
    // animation is not started twice. If isWelcome is set and says no, the page is closed unseen.
    webView_->onLoadFinished = [this, giveUp] { adStartDate_ || (isWelcome && !isWelcome()) ? giveUp() : play(); };
    // Only hides the ad, and only if it has started; the page itself stays until the timer of
    // play() closes it. A page that reports its end while loading stays unhidden and can still
    // play.
    webView_->onAnimationDidEnd = [this] { frameView()->setHidden(adStartDate_.has_value()); };
    webView_->onAdUrlClicked = [this](const QString& link) {
        // A link reported by a page that is not on show, for instance after its animation has
        // ended, is ignored.
        if (frameView()->isShowing())
            quitAndPostNotification(Notifications::kAdUrlClicked, {{"AdContentUrlKey", link}});
    };
}

void KLADWebViewController::play()
{
    webView_->startAnimation();
    frameView()->setAlpha(1);
    frameView()->userInteractionEnabled = true;
    // The view was put into the window by hand, so the appearance calls are made by hand too.
    beginAppearance(true, false);
    endAppearance(false);
    // From here on the ad counts as playing. This time measures how long it was watched; lastPlay
    // below serves the once-a-day rule and outlives the launch.
    adStartDate_ = Clock::milliseconds();
    lastPlay.set(Clock::now());
    DictStatistics::logBasicEventWithType(EventType::Show, "homepage_ad_show");

    // Bound to showing_, so closing the ad early also cancels the fade and the second closing it
    // would bring.
    MainQueue::after(showing_, kPlayTime, [this] {
        Animation::run(
            showing_, kFadeOut, [this] { frameView()->setAlpha(0); },
            [this](bool) { quitAndPostNotification(kCloseAdWebViewController); });
    });
}

// ---- Closing

bool KLADWebViewController::goBack()
{
    closeByButton("homepage_ad_close", kCloseAdWebViewController);
    return true;
}

// Whoever starts to type wants the screen beneath, which gets the key.
bool KLADWebViewController::keyPressed(const QKeyEvent& key)
{
    goBack();
    return key.key() == Qt::Key_Escape;
}

void KLADWebViewController::closeByButton(const QString& event, const QString& notification)
{
    DictStatistics::logBasicEventWithType(EventType::Action, event);
    quitAndPostNotification(notification);
}

int KLADWebViewController::watchedSeconds(std::chrono::milliseconds time)
{
    // Whole seconds, rounded down but at least 1: 800 ms gives 1 and 3900 ms gives 3. Above 4700
    // ms it is 5, so a play closed slightly early still counts as full.
    return time > 4700ms ? 5 : std::max(1, int(time / 1s));
}

void KLADWebViewController::quitAndPostNotification(const QString& name, const QVariantMap& userInfo)
{
    // Comes first, so that no timer, fade or file read of this showing can act on what is taken
    // down below.
    showing_.renewLifetime();
    // Taking the start time out makes sure that one showing is logged once. An ad that never
    // played logs no time.
    if (const auto start = std::exchange(adStartDate_, std::nullopt)) {
        const int seconds = watchedSeconds(std::chrono::milliseconds(Clock::milliseconds() - *start));
        DictStatistics::logBasicEventWithType(EventType::Action, QString("homepage_ad_%1s").arg(seconds));
    }
    if (webView_) {
        beginAppearance(false, false);
        frameView()->removeFromSuperview();
        endAppearance(false);
        // The member is null before the page is disposed of, which lets a later start mount a new
        // one.
        std::exchange(webView_, nullptr)->dispose();
    }
    // Sent even when no page was up. It waits for the next turn of the main queue, since the call
    // may come from the page's own callback, and takes copies of name and data because the
    // caller's are gone by then.
    MainQueue::post(this, [name, userInfo] { NotificationCenter::post(name, userInfo); });
}
