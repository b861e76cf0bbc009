#pragma once

#include "core/Lifetime.h"
#include "storecore/model/Book.h"

/// One item of a list: as the server sent it, and as the device has it.
struct BookRow {
    struct Action {
        QString title;
        bool isPrice = false;
    };

    BSMsgLibInfo info;
    Book stored;

    /// What the row's button reads.
    Action action() const;
    bool isDownloading() const;
};

/// The rows of a list of items. Their records are written and read on the work queue, a page at a time.
class BookRows {
public:
    /// Runs whenever the rows have changed.
    std::function<void()> onChanged;

    int size() const { return int(rows_.size()); }
    const BookRow& operator[](int index) const { return rows_.at(index); }

    /// Stores the items and adds them as rows; `done` follows `onChanged`.
    void append(const QList<BSMsgLibInfo>& items, std::function<void()> done = {});
    /// The same in place of the rows that there are, and of those that are still on their way.
    void replace(const QList<BSMsgLibInfo>& items, std::function<void()> done = {});
    /// Reads the records again, as after a download or a purchase.
    void refresh();
    /// Refreshes now, and at the end of every download for as long as `owner` lives.
    void followDownloads(Owner owner);

private:
    QList<BookRow> rows_;
    Lifetime loading_;
};
