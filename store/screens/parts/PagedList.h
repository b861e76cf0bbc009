#pragma once

#include "store/parts/ListEndCell.h"
#include "storecore/protocol/StoreClient.h"
#include "ui/lists/TableView.h"

#include <QJsonArray>

/// A list that the store hands out six entries at a time, each page starting after the last entry of the one before.
///
/// Only one page is ever on its way, and the next is asked for when the row after the entries comes into sight.
template <class Entry, QString Entry::* Id>
class PagedList {
public:
    /// `address` makes the request's address from the fields that name the page.
    PagedList(std::function<QUrl(const Percent::Fields&)> address, QString emptySentence, std::function<void()> changed)
        : address_(std::move(address)), emptySentence_(std::move(emptySentence)), changed_(std::move(changed))
    {
    }

    int size() const { return int(entries_.size()); }
    const Entry& operator[](int index) const { return entries_.at(index); }

    /// Asks for the first page, and drops the answer to whatever was asked before.
    void restart()
    {
        request_.renewLifetime();
        entries_.clear();
        requestPage();
        changed_();
    }

    // ---- The row after the entries

    bool hasEndRow() const { return state_ != State::Complete || entries_.isEmpty(); }
    double endRowHeight() const { return state_ == State::Complete ? ListEndCell::kEmptyHeight : ListEndCell::kHeight; }

    TableViewCell* endRowCell(TableView& table)
    {
        if (state_ == State::MoreToCome)
            requestPage();
        auto* cell = table.dequeue<ListEndCell>();
        if (state_ == State::Complete) {
            cell->showEmpty(emptySentence_);
        } else if (state_ == State::Failed) {
            cell->showFailure([this] {
                requestPage();
                changed_();
            });
        } else {
            cell->showWaiting();
        }
        return cell;
    }

private:
    enum class State { MoreToCome, Loading, Failed, Complete };
    static constexpr qsizetype kPageSize = 6;

    void requestPage()
    {
        state_ = State::Loading;
        Percent::Fields page{{"mode", "list"}, {"len", QString::number(kPageSize)}};
        if (!entries_.isEmpty())
            page.append({"startId", entries_.last().*Id});
        StoreClient::getJson(request_, address_(page), [this](const StoreReply& reply) {
            state_ = reply.value.isArray() ? append(reply.value.toArray()) : State::Failed;
            changed_();
        });
    }

    State append(const QJsonArray& page)
    {
        const qsizetype before = entries_.size();
        for (qsizetype each = 0; each < std::min(page.size(), kPageSize); ++each) {
            const Entry entry = Entry::parseDictionary(page[each]);
            const bool isKnown = !(entry.*Id).isEmpty() && std::ranges::count(entries_, entry.*Id, Id) > 0;
            if (page[each].isObject() && !isKnown)
                entries_.append(entry);
        }
        // A server that sends the same page again would be asked for ever.
        const bool leadsOn = entries_.size() > before && !(entries_.last().*Id).isEmpty();
        return page.size() >= kPageSize && leadsOn ? State::MoreToCome : State::Complete;
    }

    const std::function<QUrl(const Percent::Fields&)> address_;
    const QString emptySentence_;
    const std::function<void()> changed_;
    QList<Entry> entries_;
    State state_ = State::MoreToCome;
    Lifetime request_;
};
