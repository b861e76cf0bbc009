/*
 * Tracks the loading of a history that comes in one reply and picks the row shown in place of
 * entries. load() hands request() a callback, take() decides between Loaded and Failed, and
 * onChanged() follows both the start and the outcome.
 */
#include "store/coins/HistoryRows.h"

#include "store/parts/ListEndCell.h"
#include "ui/lists/TableView.h"

bool HistoryRows::loadIfMissing()
{
    // A failed load, or one that came back empty, counts as missing too, so it is asked for again.
    const bool isMissing = state_ != State::Loading && entryCount() == 0;
    if (isMissing)
        load();
    return isMissing;
}

void HistoryRows::load()
{
    loading_.renewLifetime();
    state_ = State::Loading;
    request(loading_, [this](const StoreReply& reply) {
        state_ = reply && take(reply.value) ? State::Loaded : State::Failed;
        onChanged();
    });
    onChanged();
}

TableViewCell* HistoryRows::noEntriesCell(TableView& table)
{
    auto* cell = table.dequeue<ListEndCell>();
    if (state_ == State::Loaded)
        cell->showEmpty(emptySentence_);
    else if (state_ == State::Failed)
        cell->showFailure([this] { load(); });
    else
        cell->showWaiting();
    return cell;
}
