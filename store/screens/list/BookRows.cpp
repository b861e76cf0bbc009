/*
 * Pairs the items of a list with their database records and keeps the pairs current. New items go
 * to the work queue, are inserted there and come back as finished rows, which are appended or take
 * the place of the old ones. A refresh rereads the records of the rows that are there. All this
 * work is owned by `loading_`, so renewing it drops what is still on its way.
 */
#include "store/list/BookRows.h"

#include "core/NotificationCenter.h"
#include "core/WorkQueues.h"
#include "storecore/StoreNotifications.h"
#include "storecore/database/BookRecords.h"

namespace {

const QString kDownloadingTitle = QStringLiteral("正在下载");

void store(Owner owner, const QList<BSMsgLibInfo>& items, std::function<void(QList<BookRow>)> done)
{
    const auto makeRows = [items] {
        const auto stored = BookRecords::insertBooks(items);
        QList<BookRow> rows;
        for (const BSMsgLibInfo& item : items)
            rows.append({item, stored[item.id()]});
        return rows;
    };
    workQueue().run(owner, makeRows, std::move(done));
}

void tell(const std::function<void()>& listener)
{
    if (listener)
        listener();
}

} // namespace

BookRow::Action BookRow::action() const
{
    // The first match wins: an item that needs payment shows its price, 12.5 as "12.50", even if
    // its files are on the device.
    if (stored.isVerifiedAccount())
        return {"详情"};
    if (stored.needsPayment())
        return {QString::number(stored.bookPrice(), 'f', 2), true};
    if (info.meta().flag("is_serial"))
        return {"详情"};
    if (stored.isDownloaded())
        return {"打开"};
    if (stored.downloadStatus == DownloadStatus::Downloading)
        return {kDownloadingTitle};
    return {stored.isPaused() ? "继续下载" : "免费"};
}

bool BookRow::isDownloading() const
{
    // Goes by the title, so a row whose price hides a running download counts as not downloading.
    return action().title == kDownloadingTitle;
}

void BookRows::append(const QList<BSMsgLibInfo>& items, std::function<void()> done)
{
    store(loading_, items, [this, done](const QList<BookRow>& rows) {
        rows_ += rows;
        tell(onChanged);
        tell(done);
    });
}

void BookRows::replace(const QList<BSMsgLibInfo>& items, std::function<void()> done)
{
    // Must come before the new request, which would otherwise be dropped with the old ones.
    loading_.renewLifetime();
    store(loading_, items, [this, done](const QList<BookRow>& rows) {
        rows_ = rows;
        tell(onChanged);
        tell(done);
    });
}

void BookRows::refresh()
{
    if (rows_.isEmpty())
        return;
    // The worker reads a copy, since `rows_` may change meanwhile.
    const auto read = [rows = rows_] {
        QHash<QString, Book> stored;
        for (const BookRow& row : rows) {
            if (const auto book = BookRecords::bookInfoByID(row.info.id()))
                stored[book->bookID] = *book;
        }
        return stored;
    };
    workQueue().run(loading_, read, [this](const QHash<QString, Book>& stored) {
        // Matched by id, as rows may have been added or replaced since the copy; a row without a
        // found record keeps what it had.
        for (BookRow& row : rows_)
            row.stored = stored.value(row.info.id(), row.stored);
        tell(onChanged);
    });
}

void BookRows::followDownloads(Owner owner)
{
    for (const QString& name : {Notifications::kDownloadFinished, Notifications::kDownloadFailed})
        NotificationCenter::observe(owner, name, [this] { refresh(); });
    refresh();
}
