#include "store/item/ItemState.h"

#include "core/WorkQueues.h"
#include "settings/DictSettings.h"
#include "storecore/database/BookRecords.h"
#include "storecore/database/Collections.h"
#include "storecore/download/BSDownloader.h"
#include "storecore/download/ItemFiles.h"

namespace {

bool hasStoppedUpdate(const Book& book)
{
    const auto files = ItemFiles::of(book.bookID);
    return book.downloadStatus == DownloadStatus::Stopped && files && files->isInstalled();
}

} // namespace

ItemState::ItemState(Book book) : bookInfo_(std::move(book))
{
    if (bookInfo_.bookID.startsWith(Collections::kItemPlaceholder))
        bookInfo_.bookID.remove(0, Collections::kItemPlaceholder.size());
}

const Book* ItemState::find(const QString& bookId) const
{
    for (const Book* whole : {&bookInfo_, &trialBook_}) {
        if (whole->bookID == bookId)
            return whole;
    }
    const auto part = std::ranges::find(subBooks_, bookId, &Book::bookID);
    return part == subBooks_.end() ? nullptr : &*part;
}

bool ItemState::isCollected() const
{
    return Collections::isBookCollectedByUser(libID());
}

bool ItemState::isAllSubBooksDownloaded() const
{
    return std::ranges::count(subBooks_, DownloadStatus::Done, &Book::downloadStatus) == subBooks_.size();
}

bool ItemState::isSomeSubBooksDownloading() const
{
    return std::ranges::count(subBooks_, DownloadStatus::Downloading, &Book::downloadStatus) > 0;
}

bool ItemState::hasNothingToWaitFor() const
{
    switch (bookInfo_.downloadStatus) {
    case DownloadStatus::Downloading: return isAllSubBooksDownloaded();
    // Parts that were deleted, or never wanted, need no update.
    case DownloadStatus::UpdateAvailable:
        return std::ranges::count(subBooks_, DownloadStatus::UpdateAvailable, &Book::downloadStatus) == 0;
    default: return false;
    }
}

void ItemState::updateModel()
{
    updateBookInfoFromDb();
    trialBook_ = BookRecords::bookInfoByID(libID() + Book::kTrialSuffix).value_or(Book::trialBookFromBook(bookInfo_));
    trialBook_.displayName = bookInfo_.displayName;
    subBooks_ = BookRecords::subBooksOfBook(libID());
    // A series counts as downloaded once all its parts are, but has no file of its own to open.
    isReadable_ = !isSeries() && (bookInfo_.isDownloaded() || hasStoppedUpdate(bookInfo_));
    isSubscribed_ = Collections::isBookCollectedByUser(libID(), Collections::kSubscriptions);

    if (isSeries() && hasNothingToWaitFor()) {
        bookInfo_.downloadStatus = DownloadStatus::Done;
        BookRecords::updateDownloadStatus(DownloadStatus::Done, libID());
    }
    if (!DictSettings::sharedInstance().isLoggedIn() && std::exchange(bookInfo_.isBought, false))
        workQueue().post([id = libID()] { BookRecords::setBookNotBought(id); });

    // Records follow a running download only now and then.
    const auto running = BSDownloader::sharedInstance().runningProgress();
    const auto catchUp = [&running](Book& book) {
        book.progress = running.value(book.bookID, book.progress);
        book.isDownloadBegin = running.value(book.bookID) > 0;
    };
    catchUp(bookInfo_);
    catchUp(trialBook_);
    std::ranges::for_each(subBooks_, catchUp);
    onChanged();
}

void ItemState::updateBookInfoFromDb()
{
    auto record = BookRecords::bookInfoByID(libID());
    hasRecord_ = record.has_value();
    if (!record)
        return;
    record->copyExterndInfoFrom(offer_.value_or(bookInfo_));
    if (offer_) {
        // A record keeps these as they were when the item was first seen.
        record->displayName = offer_->displayName;
        record->abstract = offer_->abstract;
        record->updateTime = offer_->updateTime;
    }
    bookInfo_ = *record;
}

void ItemState::setProgress(const QString& bookId, double progress)
{
    if (auto* book = const_cast<Book*>(find(bookId))) {
        book->progress = progress;
        book->isDownloadBegin = true;
        onProgress(bookId);
    }
}
