/*
 * Builds the recharge tab from two separate requests: one for the list of changes, one for the
 * current balance. A full load starts both, while requestBalance() can also run alone. Rows 0 and
 * 1 are the balance panel and the column titles; the entries, or the single row that replaces
 * them, follow. The pay button hands over to the browser, and the panel is redrawn at the start
 * and end of that.
 */
#include "store/coins/RechargeHistory.h"

#include "core/Clock.h"
#include "core/Json.h"
#include "settings/AccountServers.h"
#include "settings/DictSettings.h"
#include "stats/DictStatistics.h"
#include "store/coins/BalanceCell.h"
#include "store/parts/ListEndCell.h"
#include "ui/lists/TableView.h"
#include "ui/screens/Toast.h"

RechargeHistory::RechargeHistory() : HistoryRows("还没有充值记录") {}

void RechargeHistory::load()
{
    HistoryRows::load();
    requestBalance();
}

void RechargeHistory::request(Owner owner, StoreClient::Done done)
{
    StoreClient::getJson(owner, BSUtils::actRequestUrl("coin", {{"mode", "history"}}), std::move(done));
}

bool RechargeHistory::take(const QJsonValue& reply)
{
    // Checked before the old entries are cleared, so a reply of the wrong kind leaves the list as
    // it was. An empty array is a valid history without entries.
    if (!reply.isArray())
        return false;
    logs_.clear();
    for (const QJsonValue& entry : reply.toArray()) {
        if (entry.isObject()) {
            logs_.append(
                {Clock::local(Json::integer(entry["time"])), Json::integer(entry["id"]), Json::integer(entry["coin"])});
        }
    }
    return true;
}

void RechargeHistory::requestBalance()
{
    DictStatistics::logBasicEventWithType(EventType::Action, "toDownloadHistory");
    // The balance has its own lifetime, so refreshing it does not disturb a history request that
    // is still running.
    balanceRequest_.renewLifetime();
    const QUrl url = BSUtils::actRequestUrl("coin", {{"mode", "info"}});
    StoreClient::getJson(balanceRequest_, url, [this](const StoreReply& reply) {
        // Said aloud, since 0.00 would otherwise pass for the balance.
        if (!reply.value.isObject())
            return Toast::show("网络出现问题，请稍后再试");
        coinNum_ = Json::integer(reply.value["coin"]);
        onChanged();
    });
}

double RechargeHistory::heightAt(int row) const
{
    switch (row) {
    case kBalanceRow: return BalanceCell::kHeight;
    case kTitlesRow: return PayLogTableViewCell::kTitlesHeight;
    default: return logs_.isEmpty() ? ListEndCell::kEmptyHeight : PayLogTableViewCell::kHeight;
    }
}

TableViewCell* RechargeHistory::cellAt(TableView& table, int row)
{
    if (row == kBalanceRow) {
        auto* panel = table.dequeue<BalanceCell>([this] { gotoBuy(); });
        panel->setAccountName(DictSettings::sharedInstance().authUserName());
        panel->updateMoney(coinNum_);
        panel->setRecharging(recharging_.isUnderWay());
        return panel;
    }
    if (row == kTitlesRow) {
        // Titles are reused under their own name, because showTitles() hides the line and
        // recolours labels, and show() does not undo that.
        auto* titles = table.dequeueAs<PayLogTableViewCell>("titles");
        titles->showTitles();
        return titles;
    }
    if (logs_.isEmpty())
        return noEntriesCell(table);
    auto* cell = table.dequeue<PayLogTableViewCell>();
    // Row 2 is the first entry, index 0. The check above keeps this from indexing an empty list.
    cell->show(logs_[row - kFirstEntryRow]);
    return cell;
}

void RechargeHistory::abandonPaying()
{
    recharging_.cancel();
    // cancel() does not report an outcome, so the panel must be redrawn from here to drop its
    // recharging state.
    onChanged();
}

void RechargeHistory::gotoBuy()
{
    const QString query = Percent::query({{"user", AccountServers::nickname()}});
    recharging_.open(BSUtils::basePayServerURL() + "/confirm.html?" + query, [this](PayHandOver::Outcome outcome) {
        onChanged();
        if (outcome == PayHandOver::Outcome::NotLoggedIn)
            Toast::show("身份验证失败，请重新登录");
        else if (outcome == PayHandOver::Outcome::NoTicket)
            Toast::show("网络出现问题，请稍后再试");
    });
    // open() has set its flag by now, so this redraw shows the recharge as under way. The redraw
    // in the callback takes that back.
    onChanged();
}
