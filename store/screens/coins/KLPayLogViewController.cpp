/*
 * Shows the download and the recharge history as two tabs, fetching a history when its tab comes
 * into view without entries. Returning from the pay page reloads the recharges, and leaving the
 * screen abandons a payment hand-over still in progress.
 */
#include "store/coins/KLPayLogViewController.h"

#include "core/NotificationCenter.h"
#include "stats/DictStatistics.h"
#include "util/Notifications.h"

KLPayLogViewController::KLPayLogViewController() : downloads_(*this)
{
    setTitle("下载/充值记录");
    setTabs({{"下载记录", &downloads_}, {"充值记录", &recharges_}});
    DictStatistics::logBasicEventWithType(EventType::Action, "recordofdown");
}

void KLPayLogViewController::viewDidLoad()
{
    TabbedPage::viewDidLoad();
    tableView()->setFrame(view()->bounds().adjusted(Metric::cardMargin, 4, -Metric::cardMargin, 0));
}

void KLPayLogViewController::viewWillAppear(bool animated)
{
    TabbedPage::viewWillAppear(animated);
    shownHistory().loadIfMissing();
}

void KLPayLogViewController::viewWillDisappear(bool animated)
{
    TabbedPage::viewWillDisappear(animated);
    recharges_.abandonPaying();
}

void KLPayLogViewController::registerNotifications()
{
    TabbedPage::registerNotifications();
    // The pay page has led back into the app.
    NotificationCenter::observe(whileActive(), Notifications::kEventRefreshBook, [this] { recharges_.load(); });
}

HistoryRows& KLPayLogViewController::shownHistory()
{
    // The cast gives both branches of the conditional a common type; the two histories are
    // otherwise unrelated classes.
    return pageIndex() == RechargesPage ? static_cast<HistoryRows&>(recharges_) : downloads_;
}

void KLPayLogViewController::didClickTab(int index)
{
    DictStatistics::logBasicEventWithType(EventType::Action, index == RechargesPage ? "recharge" : "recordofdown");
    changePage(index);
    // shownHistory() depends on the page index, so the page is changed first. A recharge load that
    // starts here asks for the balance itself; otherwise the balance is refreshed alone.
    if (!shownHistory().loadIfMissing() && index == RechargesPage)
        recharges_.requestBalance();
}
