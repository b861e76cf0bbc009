#pragma once

#include "core/Lifetime.h"
#include "store/parts/TabRows.h"
#include "storecore/protocol/StoreClient.h"

/// One of the coin account's two histories, each of which comes in one piece.
class HistoryRows : public TabRows {
public:
    /// Asks for the history, unless it has come with entries or is on its way: then it answers false.
    bool loadIfMissing();
    virtual void load();

protected:
    explicit HistoryRows(QString emptySentence) : emptySentence_(std::move(emptySentence)) {}

    virtual void request(Owner owner, StoreClient::Done done) = 0;
    /// Replaces the entries; false when the reply holds no history.
    virtual bool take(const QJsonValue& reply) = 0;
    virtual int entryCount() const = 0;

    /// In place of entries, one row says why there are none.
    int entryRows() const { return std::max(1, entryCount()); }
    TableViewCell* noEntriesCell(TableView& table);

private:
    enum class State { Unloaded, Loading, Failed, Loaded };

    const QString emptySentence_;
    State state_ = State::Unloaded;
    Lifetime loading_;
};
