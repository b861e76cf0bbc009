/*
 * Builds the settings tab once and refreshes its values often. Loading the view creates the rows
 * in groups and keeps pointers to those whose text or visibility can change. showValues() then
 * rereads the account, dictionaries, quota and servers whenever the tab appears or a notification
 * reports a change. The cache size takes a separate path, since it arrives through a callback.
 */
#include "shell/settings/KLMoreViewController.h"

#include "KLWordBookManager/ReviewSettings.h"
#include "core/NotificationCenter.h"
#include "kit/Routes.h"
#include "kit/widgets/SettingItemCell.h"
#include "kit/widgets/SettingsList.h"
#include "lookup/OfflineDictManager.h"
#include "offline/OfflineDictStore.h"
#include "settings/DictSettings.h"
#include "settings/Servers.h"
#include "share/MemvoSDKForKLDict.h"
#include "shell/settings/AboutViewController.h"
#include "shell/settings/AccountRow.h"
#include "shell/settings/ServerSettingsController.h"
#include "stats/DictStatistics.h"
#include "stats/StatManager.h"
#include "ui/screens/Alert.h"
#include "ui/screens/Toast.h"
#include "ui/view/ImageCache.h"
#include "util/AppInfo.h"
#include "util/Notifications.h"
#include "wordbook/WordBookSettingsViewController.h"

void KLMoreViewController::viewDidLoad()
{
    BSBaseViewController::viewDidLoad();
    setTitle("设置");
    list_ = view()->add<SettingsList>();
    list_->fillSuperview();

    account_ = new AccountRow;
    // The login state is asked for at the tap and not when the row is made, so the same row serves
    // before and after a login.
    account_->onTap = [this] {
        if (DictSettings::sharedInstance().isLoggedIn())
            routes().openAccount(*this);
        else
            routes().logIn(*this, AccountRow::kInvitation);
    };
    // The order of these calls is the order on the screen. Together they must create every row
    // that showValues() uses, as it does not check the pointers for null.
    list_->addRow(account_);
    addPlaces();
    addSwitches();
    addService();
}

void KLMoreViewController::addRoute(const QString& icon, const QString& title,
                                    const std::function<void(ViewController&)>& route)
{
    // The handler keeps its own copy of `route`, because the parameter is a reference that may be
    // gone by the time of the tap.
    if (route)
        list_->addLink(icon, title, [this, route] { route(*this); });
}

void KLMoreViewController::addPlaces()
{
    list_->addGroup();
    offline_ = list_->addLink("tray_arrow_down", "离线词典", routes().openOfflineDictionaries);
    wordBook_ =
        list_->addLink("bookmark", "单词本设置", [this] { push(makeScreen<WordBookSettingsViewController>()); });
    addRoute("bell", "消息中心", routes().openMessageCenter);
    notes_ = list_->addLink("square_pencil", "我的笔记", [this] { routes().openSavedNotes(*this); });
}

void KLMoreViewController::addSwitches()
{
    // The handlers below capture this reference, which means the shared object itself, so they
    // still work after this method has returned. Each switch gets its state once, here, and writes
    // the setting when it is turned.
    const DictSettings& settings = DictSettings::sharedInstance();
    list_->addGroup();
    list_->addSwitch("globe", "自动联网查词", settings.isAutoWeb(), [&settings](bool on) {
        settings.isAutoWeb.set(on);
        DictStatistics::logBasicEventWithType(EventType::Action, "set_index_network", on ? "always" : "never");
    });
    list_->addSwitch("arrow_2_circlepath", "首页自动更新", settings.autoUpdateHomepage(),
                     [&settings](bool on) { settings.autoUpdateHomepage.set(on); });
    list_->addSwitch("clock", "首页后台更新", settings.needBackgroundFetch(),
                     [&settings](bool on) { settings.needBackgroundFetch.set(on); });

    list_->addGroup();
    list_->addSwitch("doc_on_clipboard", "复制查词", settings.clipboardQuery(), [&settings](bool on) {
        settings.clipboardQuery.set(on);
        StatManager::sharedInstance().onClipboardQueryEvent(on ? "kSetClipboardOn" : "kSetClipboardOff");
    });
    list_->addNote("在别的程序里复制单词，释义会出现在桌面通知里。关闭窗口后仍然有效，按 Ctrl+Q 退出。");
}

void KLMoreViewController::addService()
{
    list_->addGroup();
    cache_ = list_->addLink("trash", "清除缓存", [this] {
        Alert::showSheet(
            this, "只清除首页的内容和图片",
            {{"清除", Choice::Role::Destructive, [this] { clearCache(); }}, {"取消", Choice::Role::Cancel}});
    });
    // The row opens a sheet and leads to no further screen.
    cache_->setIndicator(SettingItemCell::Indicator::None);
    server_ = list_->addLink("antenna_radiowaves_left_right", "服务器",
                             [this] { push(makeScreen<ServerSettingsController>()); });
    // Kept together because they share one condition: showValues() shows or hides all three at
    // once.
    mobileSiteRows_ = {list_->addLink("ellipses_bubble", "意见反馈", [this] { routes().openFeedback(*this); }),
                       list_->addLink("hand_thumbsup", "满意度调查", [this] { routes().openSurvey(*this); }),
                       list_->addLink("arrow_up_circle", "检查更新", [this] { routes().checkForUpdate(*this); })};
    list_->addLink("info_circle", "关于", [this] { push(makeScreen<AboutViewController>()); })
        ->setContent(AppInfo::version());
}

// Screens opened from here can change the quota or the server, so the values are read anew at each
// appearance and not only when the view loads.
void KLMoreViewController::viewWillAppear(bool animated)
{
    BSBaseViewController::viewWillAppear(animated);
    showValues();
    showCacheSize();
}

// Covers changes that come while the tab is already in view. The cache size does not depend on
// them and is not measured again.
void KLMoreViewController::registerNotifications()
{
    for (const QString& name : {Notifications::kAccountChanged, Notifications::kOfflineDictsChanged})
        NotificationCenter::observe(whileActive(), name, [this] { showValues(); });
}

void KLMoreViewController::scrollToTop()
{
    list_->scrollToTop();
}

void KLMoreViewController::showValues()
{
    account_->showAccount();
    const auto installed = OfflineDictManager::sharedManager().records().size();
    // Without a dictionary the text is empty rather than a zero; with three it reads 已安装 3 部.
    offline_->setContent(installed > 0 ? QString("已安装 %1 部").arg(installed) : QString());
    offline_->setHasNews(OfflineDictStore::sharedInstance().hasUpdates());
    wordBook_->setContent(QString("每天复习 %1 个").arg(ReviewSettings::dailyQuota()));
    server_->setContent(Servers::isConfigured() ? QUrl(Servers::address(Server::Dictionary)).host() : "未设置");
    // Hidden and not removed, so the rows come back once a server is set. `std::as_const` keeps
    // the loop from detaching the Qt list.
    for (SettingItemCell* row : std::as_const(mobileSiteRows_))
        row->setHidden(!Servers::isConfigured(Server::MobileSite));
    notes_->setHidden(!MemvoSDKForKLDict::isMemvoInstalled());
    // Needed after rows were hidden or shown above, so that the list closes or opens the gaps.
    list_->setNeedsLayout();
}

void KLMoreViewController::showCacheSize()
{
    // Counts in decimal megabytes with one digit: 12345678 bytes become 12.3 MB. Until the
    // callback runs, the row keeps its former text.
    ImageCache::shared().diskSize(
        this, [this](qint64 bytes) { cache_->setContent(QString::number(bytes / 1e6, 'f', 1) + " MB"); });
}

// Images are cleared here directly, while other cached content is left to whoever observes the
// notification. Size and toast wait for the callback, as a size measured earlier could still
// include the old images.
void KLMoreViewController::clearCache()
{
    NotificationCenter::post(Notifications::kClearCache);
    ImageCache::shared().clear(this, [this] {
        showCacheSize();
        Toast::show("缓存已清除");
    });
}
