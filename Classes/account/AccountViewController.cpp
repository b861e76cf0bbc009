/*
 * Shows the account's name and the state of the wordbook's sync, and lets the person sync or log
 * out. The rows and buttons are built once in viewDidLoad and filled on each appearance; while the
 * screen is active, the wordbook's notifications refresh them. A sync starts with a check of the
 * session, whose outcome waits in sessionExpired_ until syncEnded decides how to report a failure.
 * Logging out first asks the wordbook about words that are not synced yet.
 */
#include "account/AccountViewController.h"

#include "KLWordBookManager/KLWordBook.h"
#include "auth/AuthServer.h"
#include "core/Clock.h"
#include "core/NotificationCenter.h"
#include "kit/Routes.h"
#include "kit/widgets/SettingItemCell.h"
#include "kit/widgets/SettingsList.h"
#include "settings/DictSettings.h"
#include "stats/DictStatistics.h"
#include "ui/controls/Button.h"
#include "ui/controls/Spinner.h"
#include "ui/screens/Alert.h"
#include "ui/screens/Toast.h"

namespace {

constexpr double kButtonEdge = Metric::cardMargin + Metric::margin;
constexpr double kButtonGap = 12;

QString lastSyncText(KLWordBook& wordBook)
{
    // Words that are in step with the server prove a sync whose time has been lost.
    if (wordBook.lastSyncTime() == 0 && !wordBook.isSyncing() && wordBook.lastSyncNum() > 0)
        wordBook.updateLastSyncTime();
    // The time is in seconds and may have a fraction, so it is multiplied before it is cut to
    // whole milliseconds: 1700000000.5 becomes 1700000000500. Zero stands for no known sync.
    const double seconds = wordBook.lastSyncTime();
    return seconds == 0 ? "未同步" : Clock::local(qint64(seconds * 1000)).toString("yyyy/MM/dd HH:mm");
}

} // namespace

AccountViewController::AccountViewController()
{
    setTitle("个人账户");
    setHidesTabBar(true);
}

void AccountViewController::viewDidLoad()
{
    BSBaseViewController::viewDidLoad();
    auto* list = view()->add<SettingsList>();
    list->fillSuperview();

    list->addGroup();
    nickname_ = list->addValue("个人昵称");
    if (routes().openMessageCenter)
        list->addLink({}, "消息中心", [this] { routes().openMessageCenter(*this); });
    if (routes().openPurchaseLog)
        list->addLink({}, "下载/充值记录", [this] { routes().openPurchaseLog(*this); });
    list->addGroup();
    lastSync_ = list->addValue("上次同步");
    syncedWords_ = list->addValue("已同步单词");
    list->setFooter(makeButtons());
}

// Needs the view's width, so it is called from viewDidLoad. The logout button is the sync button's
// frame moved down by one button and the gap, and the footer ends where that button ends.
View* AccountViewController::makeButtons()
{
    auto* footer = new View;
    sync_ = footer->add<Button>("同步单词本", Button::Kind::Primary, [this] { doSync(); });
    logout_ = footer->add<Button>("退出登录", Button::Kind::Destructive, [this] { doLogout(); });
    sync_->setFrame(kButtonEdge, Metric::margin, view()->width() - 2 * kButtonEdge, Metric::button);
    ring_ = sync_->add<Spinner>(Color::accent, Color::white);
    ring_->setCenter({kButtonEdge, Metric::button / 2});
    logout_->setFrame(sync_->frame().translated(0, Metric::button + kButtonGap));
    footer->resize({view()->width(), logout_->frame().bottom()});
    return footer;
}

void AccountViewController::viewWillAppear(bool animated)
{
    BSBaseViewController::viewWillAppear(animated);
    updateInfo();
    updateButtons();
}

void AccountViewController::registerNotifications()
{
    BSBaseViewController::registerNotifications();
    NotificationCenter::observe(whileActive(), WordBookNotification::kStatusChanged, [this] { updateButtons(); });
    NotificationCenter::observe(whileActive(), KLWordBook::kWordsRead, [this] { updateInfo(); });
    NotificationCenter::observe(whileActive(), WordBookNotification::kSyncDone, [this] { syncEnded(true); });
    NotificationCenter::observe(whileActive(), WordBookNotification::kSyncFailed, [this] { syncEnded(false); });
}

void AccountViewController::updateInfo()
{
    auto& wordBook = KLWordBook::sharedInstance();
    nickname_->setContent(DictSettings::sharedInstance().authUserName());
    lastSync_->setContent(lastSyncText(wordBook));
    syncedWords_->setContent(QString("%1个").arg(wordBook.lastSyncNum()));
}

void AccountViewController::updateButtons()
{
    // The session check counts as busy too, because the wordbook does not report a sync until the
    // check is over. With both buttons off, neither a second sync nor a logout can be started from
    // here meanwhile.
    const bool busy = checkingSession_ || KLWordBook::sharedInstance().isSyncing();
    sync_->setEnabled(!busy);
    logout_->setEnabled(!busy);
    if (busy)
        ring_->start();
    else
        ring_->stop();
}

void AccountViewController::doSync()
{
    DictStatistics::logBasicEventWithType(EventType::Action, "wordbook_sync_click");
    checkingSession_ = true;
    updateButtons();
    // The sync that was asked for happens even if the person leaves meanwhile.
    AuthServer::sharedInstance().autoLogin(Owner::app(), [this, screen = Owner(this)](bool valid) {
        // Asked again here, since a logout may have come in between. An invalid session does not
        // hold the sync back; its failure is then explained by syncEnded.
        if (DictSettings::sharedInstance().isLoggedIn())
            KLWordBook::sharedInstance().startSync();
        // The request belongs to the app and can outlive this screen, so members may be touched
        // only after this check.
        if (!screen.alive())
            return;
        checkingSession_ = false;
        sessionExpired_ = !valid;
        updateButtons();
    });
}

void AccountViewController::syncEnded(bool succeeded)
{
    updateButtons();
    if (succeeded)
        updateInfo();
    // The exchange comes first so that the flag is reset on success as well, and an old expiry
    // cannot colour a later failure. Only a failed sync after an invalid session goes on to the
    // offer to log in again; the other cases get a toast.
    if (!std::exchange(sessionExpired_, false) || succeeded)
        return Toast::show(succeeded ? "同步完成" : "同步失败");
    Alert::show(this, "同步失败", describe(LoginError::SessionExpired),
                {{"取消", Choice::Role::Cancel}, {"重新登录", Choice::Role::Default, [this] {
                                                      routes().logIn(*this, describe(LoginError::SessionExpired));
                                                  }}});
}

void AccountViewController::doLogout()
{
    // The question is tied to the active screen, unlike the sync, because its answer may open an
    // alert here.
    KLWordBook::sharedInstance().hasUnsyncWords(whileActive(), [this](bool unsynced) {
        if (!unsynced)
            return logOut("logout_immediately");
        Alert::show(
            this, "退出登录", "您还有未同步的单词，确定退出当前账号吗？",
            {{"确定", Choice::Role::Destructive, [this] { logOut("logout_unsync"); }}, {"取消", Choice::Role::Cancel}});
    });
}

// The event tells the two ways here apart: straight away, or after confirming the loss of unsynced
// words.
void AccountViewController::logOut(const QString& event)
{
    DictStatistics::logBasicEventWithType(EventType::Action, event);
    AuthServer::sharedInstance().logout();
    dissmissSelfAnimated();
}
