/*
 * Turns a pull of the list into a sync, or into the login screen for a learner who is not logged
 * in or whose login is not confirmed. The word book's notifications then drive the screen through
 * `wordBookSyncStart` and `wordBookSyncEnded`, the latter for success and failure alike.
 */
#include "wordbook/KemlinWordBookViewController.h"

#include "KLWordBookManager/KLWordBook.h"
#include "auth/AuthServer.h"
#include "kit/Routes.h"
#include "kit/widgets/RefreshTableHeaderView.h"
#include "settings/DictSettings.h"
#include "settings/Servers.h"
#include "stats/DictStatistics.h"
#include "ui/screens/Toast.h"
#include "wordbook/WordBookMenu.h"

void KemlinWordBookViewController::syncOrLogin()
{
    if (!DictSettings::sharedInstance().isLoggedIn())
        return MainQueue::after(whileActive(), std::chrono::milliseconds(200), [this] { pushLoginView(); });
    AuthServer::sharedInstance().autoLogin(this, [this](bool confirmed) {
        if (confirmed) {
            DictStatistics::logBasicEventWithType(EventType::Action, "wordbook_sync_pull");
            KLWordBook::sharedInstance().startSync();
        } else if (isActive()) {
            pushLoginView();
        }
    });
}

void KemlinWordBookViewController::pushLoginView()
{
    DictStatistics::logBasicEventWithType(EventType::Action, "login_pull");
    pullHeader_->refreshScrollViewDataSourceDidFinishedLoading();
    if (routes().logIn)
        routes().logIn(*this, "登录后实现单词本数据多端同步");
}

void KemlinWordBookViewController::wordBookSyncStart()
{
    // Goes by the word book's state, since a sync over by now would leave the header loading.
    if (!KLWordBook::sharedInstance().isSyncing())
        return;
    menu_->dismiss();
    buttonEndEdit();
    // The tag is dropped, so the list shows the whole wordbook during the sync.
    setFilter({.order = filter_.order});
    pullHeader_->beginLoading();
    scrollToTop();
    updateBars();
    updateReviewTip();
}

void KemlinWordBookViewController::wordBookSyncEnded(const QString& message)
{
    Toast::show(message);
    pullHeader_->refreshScrollViewDataSourceDidFinishedLoading();
    updateBars();
    updateReviewTip();
    asyncRefreshData();
}

void KemlinWordBookViewController::offerFirstSync()
{
    const Setting<bool> offered{"notFirstUseWordBook"};
    const KLWordBook& wordBook = KLWordBook::sharedInstance();
    const bool canSync = Servers::isConfigured() && DictSettings::sharedInstance().isLoggedIn();
    // The offer is marked as made only when it is shown, so a learner who logs in later can still
    // get it.
    if (offered() || !canSync || wordBook.isSyncing() || wordBook.lastSyncTime() != 0)
        return;
    offered.set(true);
    Toast::showWhile(whileActive(), "请下拉同步您的单词本数据");
}
