/*
 * Answers a reader's wish to see a book's store page or to fetch its newer version. Ids of trial
 * copies and parts are first traced to the item they belong to, since pages and store requests go
 * by item, while the download itself goes by the id that was asked for.
 */
#include "store/parts/ReadersRequests.h"

#include "core/NotificationCenter.h"
#include "store/item/BSBookDetialViewController.h"
#include "store/parts/StoreItem.h"
#include "store/parts/StoreLinks.h"
#include "storecore/StoreNotifications.h"
#include "storecore/database/BookRecords.h"
#include "storecore/download/BSDownloader.h"
#include "ui/screens/NavigationController.h"
#include "ui/screens/Toast.h"

namespace {

QString itemOf(const QString& bookId)
{
    // A trial's item id is its own without the suffix, so no record is needed.
    if (bookId.endsWith(Book::kTrialSuffix))
        return bookId.chopped(Book::kTrialSuffix.size());
    const auto book = BookRecords::bookInfoByID(bookId);
    // An id without a record is returned as it is.
    return book && book->isSubBook() ? book->fatherId : bookId;
}

void fetch(ViewController& from, const Book& book)
{
    Toast::show("正在下载新的版本");
    if (!BSDownloader::sharedInstance().download(book))
        return;
    // Observed only once the download has been accepted; the notification is posted for other
    // books too, hence the check of the id.
    NotificationCenter::observe(from, Notifications::kDownloadFailed, [id = book.bookID](const Notification& notice) {
        if (notice.userInfo["book_id"] == id && notice.userInfo.contains("reason"))
            Toast::show(notice.userInfo["reason"].toString(), Toast::kLasting);
    });
}

} // namespace

void ReadersRequests::openDetails(ViewController& from, const QString& bookId)
{
    const QString id = itemOf(bookId);
    NavigationController& stack = *from.navigationController();
    for (const auto& screen : stack.screens()) {
        // Goes back to a page of this item that is already on the stack, instead of opening a
        // second one.
        if (const auto* page = dynamic_cast<BSBookDetialViewController*>(screen.get()); page && page->libID() == id)
            return stack.popTo(page);
    }
    if (const auto book = BookRecords::bookInfoByID(id))
        openStoreItem(from, *book);
    else
        Toast::show("书城里没有这本书");
}

void ReadersRequests::update(ViewController& from, const QString& bookId, const QString& ifNone)
{
    if (bookId.endsWith(Book::kTrialSuffix))
        return openDetails(from, bookId);
    StoreLinks::askForItem(from, itemOf(bookId), [&from, bookId, ifNone](const BSMsgLibInfo& info) {
        // Stored before the lookup below, so that the status read there takes the store's answer
        // into account.
        BookRecords::insertBooksWithLibInfo(info);
        const auto book = BookRecords::bookInfoByID(bookId);
        // No record, or one that still counts as downloaded, leads to `ifNone`.
        if (book && book->downloadStatus != DownloadStatus::Done)
            fetch(from, *book);
        else
            Toast::show(ifNone, Toast::kLasting);
    });
}
