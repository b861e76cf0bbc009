#pragma once

#include "store/coins/HistoryRows.h"
#include "store/coins/PayHandOver.h"
#include "store/coins/PayLogTableViewCell.h"

/// The tab "充值记录": the balance, the way to add to it, and its changes.
class RechargeHistory : public HistoryRows {
public:
    RechargeHistory();

    /// With the balance, which must agree with it.
    void load() override;
    /// The last balance that was heard of stays when this fails.
    void requestBalance();
    void abandonPaying();

    int count() const override { return kFirstEntryRow + entryRows(); }
    double heightAt(int row) const override;
    TableViewCell* cellAt(TableView& table, int row) override;

private:
    enum Row { kBalanceRow, kTitlesRow, kFirstEntryRow };

    void request(Owner owner, StoreClient::Done done) override;
    bool take(const QJsonValue& reply) override;
    int entryCount() const override { return int(logs_.size()); }
    void gotoBuy();

    QList<CoinChange> logs_;
    /// In hundredths of a coin.
    qint64 coinNum_ = 0;
    PayHandOver recharging_;
    Lifetime balanceRequest_;
};
