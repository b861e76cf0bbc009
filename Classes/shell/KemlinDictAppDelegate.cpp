/*
 * Translates what the window reports into life steps, and tells each step to the features in their
 * fixed order before posting the matching notification. The flags `appeared_`, `active_` and
 * `inBackground_` hold the current state, so that repeated reports from the window cause no
 * repeated steps. Links, notices and command line words also enter here and are offered to the
 * features until one takes them. Launch builds features before the window shows, and termination
 * passes through the background first.
 */
#include "shell/KemlinDictAppDelegate.h"

#include "core/Clock.h"
#include "core/Database.h"
#include "core/Files.h"
#include "core/MainQueue.h"
#include "core/NotificationCenter.h"
#include "core/Reachability.h"
#include "core/WorkQueues.h"
#include "kit/Routes.h"
#include "notices/DesktopNotifier.h"
#include "pronounce/WebMp3Player.h"
#include "settings/DictSettings.h"
#include "settings/Servers.h"
#include "ui/desktop/Foreground.h"
#include "ui/screens/Alert.h"
#include "ui/screens/Toast.h"
#include "ui/view/Picture.h"
#include "util/Notifications.h"

#include <QIcon>

using namespace std::chrono_literals;

KemlinDictAppDelegate::KemlinDictAppDelegate()
    : window_(std::make_unique<Window>()), tabs_(makeScreen<KemlinDictTabViewController>())
{
}

KemlinDictAppDelegate::~KemlinDictAppDelegate()
{
    // Lifetimes end first, so that callbacks bound to them stop before anything is taken apart.
    // The features are only silenced here: the objects themselves go with the members, after this
    // body.
    lifetime_.endLifetime();
    damageAlert_.endLifetime();
    for (const auto& feature : features_)
        feature->endLifetime();
    // Screens may still call on features and routes as they go.
    tabs_.reset();
    window_.reset();
    // Routes hold lambdas that point into the features and this object, so they are emptied while
    // both still exist.
    routes() = {};
}

void KemlinDictAppDelegate::tellFeatures(void (Feature::*step)())
{
    for (const auto& feature : features_)
        std::invoke(step, *feature);
}

// ---- Life

void KemlinDictAppDelegate::didFinishLaunching()
{
    Servers::load();
    today_ = Clock::today();
    features_ = makeFeatures(*this);
    routes().openOwnLink = [this](const QString& link) { return handleOpenURL(link); };
    // Features set up their tabs in `launch`, so it has to come before the window gets its root
    // controller and shows.
    tellFeatures(&Feature::launch);

    // Connected before `show`, so that the first changes of the window are heard too.
    watchWindow();
    window_->setTitle("Kemlin 词典");
    window_->setRootController(tabs_);
    window_->show();
}

void KemlinDictAppDelegate::watchWindow()
{
    const Owner owner = lifetime_;
    window_->onStatusBarTapped = [] { NotificationCenter::post(Notifications::kScrollToTop); };
    window_->afterFirstFrame(owner, [this] { didAppear(); });
    // The guard ties the call to `lifetime_`, so a signal that arrives after its end does nothing.
    // Each connection keeps its own copy.
    auto follow = owner.guard([this] { followWindow(); });
    QObject::connect(window_.get(), &QWindow::activeChanged, window_.get(), [follow]() mutable { follow(); });
    QObject::connect(window_.get(), &QWindow::visibilityChanged, window_.get(), [follow]() mutable { follow(); });
}

void KemlinDictAppDelegate::followWindow()
{
    // A closed window still calls itself active, until the desktop gives the keyboard to another.
    if (!window_->isVisible() || window_->visibility() == QWindow::Minimized)
        return didEnterBackground();
    willEnterForeground();
    // Until the first frame an inactive window is not taken as a resignation: it may simply not
    // have been activated yet, and `active_` starts as true.
    if (window_->isActive())
        didBecomeActive();
    else if (appeared_)
        didResignActive();
}

void KemlinDictAppDelegate::didAppear()
{
    appeared_ = true;
    window_->setIcon(QPixmap::fromImage(Picture::named("Icon").toImage(2)));
    DesktopNotifier::setClickHandler(
        Owner(lifetime_).guard([this](const QVariantMap& info, const QByteArray& token) { openNotice(info, token); }));

    const auto showNetwork = [this] { window_->setShowsOffline(!Reachability::isConnected()); };
    NotificationCenter::observe(lifetime_, Reachability::kChanged, showNetwork);
    Reachability::startMonitoring();
    // The observer hears only changes, so the state at the start has to be shown by hand.
    showNetwork();

    tellFeatures(&Feature::didAppear);
    NotificationCenter::observe(lifetime_, Files::kDamageReported, [this] { reportDamage(); });
    // Damage found while launching had no observer yet, so it is collected once here.
    reportDamage();
    mentionMissingServer();

    // A desktop may open the window behind the one that is being typed in, and then reports no change at all.
    constexpr auto kLongestActivation = 1s;
    // `active_` starts as true without any signal. If the window is still not active after a
    // second, this corrects it, and the features learn that they are not in front.
    MainQueue::after(lifetime_, kLongestActivation, [this] {
        if (!window_->isActive())
            didResignActive();
    });
}

void KemlinDictAppDelegate::didResignActive()
{
    // The old value tells whether this is a real change; a second call finds false and returns.
    if (!std::exchange(active_, false))
        return;
    tellFeatures(&Feature::didResignActive);
    NotificationCenter::post(Notifications::kWillResignActive);
    // Logs are emptied each minute while the app is away, on a background queue. Coming back after
    // 30 seconds stops the timer before its first turn.
    whileAway_.repeat(1min, [] { lowPriorityQueue().post(Database::emptyLogs); });
}

void KemlinDictAppDelegate::didBecomeActive()
{
    willEnterForeground();
    if (std::exchange(active_, true))
        return;
    whileAway_.stop();
    // The date is compared only on activation. Last active on Monday at 23:50 and again on Tuesday
    // at 00:10, the features hear `dayDidChange` before `didBecomeActive`; midnight passing in an
    // active window is noticed at the next activation.
    if (const QDate today = Clock::today(); std::exchange(today_, today) != today)
        tellFeatures(&Feature::dayDidChange);
    tellFeatures(&Feature::didBecomeActive);
    NotificationCenter::post(Notifications::kDidBecomeActive);
}

void KemlinDictAppDelegate::didEnterBackground()
{
    // Whoever saves on resigning has done so before the background step, even when the window is
    // minimised in one go.
    didResignActive();
    if (std::exchange(inBackground_, true))
        return;
    tellFeatures(&Feature::didEnterBackground);
    NotificationCenter::post(Notifications::kWillEnterBackground);
}

void KemlinDictAppDelegate::willEnterForeground()
{
    if (!std::exchange(inBackground_, false))
        return;
    tellFeatures(&Feature::willEnterForeground);
    NotificationCenter::post(Notifications::kWillEnterForeground);
}

void KemlinDictAppDelegate::willTerminate()
{
    didEnterBackground();
    tellFeatures(&Feature::willTerminate);
    // The features have queued their last writes by now. Ending the lifetime keeps late callbacks
    // away while the queues drain, for two seconds at most.
    lifetime_.endLifetime();
    SerialQueue::drainAll(2s);
    DictSettings::sharedInstance().saveSettings();
}

// ---- Said once

void KemlinDictAppDelegate::reportDamage()
{
    const QStringList found = Files::takeDamageReports();
    if (found.isEmpty())
        return;
    // Files are opened one after another; what is found while the alert still stands joins it.
    damaged_ += found;
    // The new alert replaces the one that stands and names everything not yet confirmed. If file A
    // is reported and then B, the second alert lists both; had the person confirmed A in between,
    // `damaged_` would be empty and only B would be named.
    damageAlert_.renewLifetime();
    QString message = QString("%1已损坏，无法读取。原来的文件没有删除，其他功能不受影响。").arg(damaged_.join("、"));
    // The session went with the settings, and the wordbook shows an account's words only to that account.
    if (damaged_.contains(UserDefaults::kStandardTitle))
        message += "如果登录过，重新登录后就能看到账号里的单词。";
    Alert::show(damageAlert_, "有文件损坏了", message, {{"确定", Choice::Role::Default, [this] { damaged_.clear(); }}});
}

void KemlinDictAppDelegate::mentionMissingServer()
{
    const Setting<bool> mentioned("mentioned_missing_server");
    // With a server configured the setting stays untouched, so the hint can still appear once if
    // the server is removed later.
    if (Servers::isConfigured() || mentioned())
        return;
    mentioned.set(true);
    Toast::show("未设置服务器，离线也能查词", Toast::kLasting);
}

// ---- From outside

void KemlinDictAppDelegate::playShakeSound()
{
    WebMp3Player::sharedInstance().playShake();
}

void KemlinDictAppDelegate::bringToFront(const QByteArray& token)
{
    Foreground::bring(*window_, token);
}

void KemlinDictAppDelegate::open(const QString& argument)
{
    const QString text = argument.trimmed();
    // A plain word is refused by `handleOpenURL` and goes on to the lookup. An unclaimed link gets
    // a message instead and is never looked up as a word.
    if (text.isEmpty() || handleOpenURL(text))
        return;
    if (text.contains("://"))
        Toast::show("无法打开这个链接");
    else if (routes().lookUp)
        routes().lookUp(text);
}

bool KemlinDictAppDelegate::handleOpenURL(const QString& link)
{
    if (!link.contains("://"))
        return false;
    IncomingLink incoming{link, link.section("://", 0, 0).toLower(), link.section("://", 1)};
    if (incoming.rest.endsWith('/'))
        incoming.rest.chop(1);
    // The first feature to answer true ends the search, so the order of `makeFeatures` decides
    // between two that would take the same link.
    return std::ranges::any_of(features_, [&](const auto& feature) { return feature->openLink(incoming); });
}

void KemlinDictAppDelegate::openNotice(const QVariantMap& userInfo, const QByteArray& token)
{
    bringToFront(token);
    // A notice that no feature claims still leads somewhere: to the first screen of the settings.
    if (std::ranges::none_of(features_, [&](const auto& feature) { return feature->openNotice(userInfo); }))
        tabs_->gotoTab(Tab::Settings).popToRoot(false);
}
