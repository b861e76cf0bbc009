/*
 * Declares the download tab's list, which fetches and keeps its own entries and hands out their
 * rows.
 */
#pragma once

#include "store/coins/HistoryRows.h"
#include "storecore/model/BSResponseObject.h"

class ViewController;

/// The tab "下载记录": what this account has downloaded, on whichever device.
class DownloadHistory : public HistoryRows {
public:
    explicit DownloadHistory(ViewController& screen);

    int count() const override { return entryRows(); }
    double heightAt(int row) const override;
    TableViewCell* cellAt(TableView& table, int row) override;

private:
    void request(Owner owner, StoreClient::Done done) override;
    bool take(const QJsonValue& reply) override;
    // Counts the books alone, so it is 0 for an empty history although cellAt still supplies a
    // message row.
    int entryCount() const override { return int(books_.size()); }

    // Held by reference, so the screen must outlive this object.
    ViewController& screen_;
    QList<BSMsgLibInfo> books_;
};
