#include "store/item/ItemDownloads.h"

#include "core/NotificationCenter.h"
#include "core/Reachability.h"
#include "stats/DictStatistics.h"
#include "storecore/StoreNotifications.h"
#include "storecore/database/BookRecords.h"
#include "storecore/database/Collections.h"
#include "storecore/download/BSDownloader.h"
#include "ui/screens/Toast.h"

namespace {

BSDownloader& downloader()
{
    return BSDownloader::sharedInstance();
}

void logTransfer(const QString& event, const Book& book)
{
    DictStatistics::logBasicCarvileEventWithType(EventType::Action, event, Reachability::isWiFi() ? "wifi" : "3g",
                                                 book.bookID);
}

} // namespace

void ItemDownloads::follow(Owner owner)
{
    BSDownloadLibJob::needNotifyProgress = true;
    owner.whenEnded([] { BSDownloadLibJob::needNotifyProgress = false; });

    NotificationCenter::observe(owner, Notifications::kDownloadProgressUpdate, [this](const Notification& notice) {
        item_.setProgress(notice.userInfo["book_id"].toString(), notice.userInfo["progress"].toDouble());
    });
    NotificationCenter::observe(owner, Notifications::kDownloadFinished, [this](const Notification& notice) {
        if (item_.find(notice.userInfo["book_id"].toString()))
            item_.updateModel();
    });
    NotificationCenter::observe(owner, Notifications::kDownloadFailed,
                                [this](const Notification& notice) { receiverDownloadFailed(notice); });
}

void ItemDownloads::receiverDownloadFailed(const Notification& notice)
{
    const QString id = notice.userInfo["book_id"].toString();
    const QString reason = notice.userInfo["reason"].toString();
    if (!id.isEmpty() && !item_.find(id))
        return;
    // Without a reason it is a pause.
    if (!reason.isEmpty()) {
        const bool isTrial = id == item_.trialBook().bookID;
        if (isTrial)
            BookRecords::updateDownloadStatus(DownloadStatus::None, id);
        const Book& judged = isTrial ? item_.bookInfo() : *item_.find(id);
        Toast::show(judged.downloadStatus != DownloadStatus::None ? reason : isTrial ? "下载试读失败" : "下载资料失败");
    }
    item_.updateModel();
}

void ItemDownloads::favBook()
{
    Collections::collectBook(item_.libID());
}

void ItemDownloads::download(Book book)
{
    favBook();
    if (downloader().downloadingJobWithLibID(book.bookID)) {
        logTransfer("pauseDownloadSubbook", book);
        downloader().cancelJobByID(book.bookID);
    } else if (!book.isDownloaded() && downloader().download(book)) {
        logTransfer(book.downloadStatus == DownloadStatus::None ? "downloadSubbook" : "reDownloadSubbook", book);
    }
    item_.updateModel();
}

void ItemDownloads::downloadTrialBook()
{
    favBook();
    DictStatistics::logBasicEventWithType(EventType::Action, "btn_download_taste_clicked");
    const Book trial = item_.trialBook();
    BookRecords::insertTrialBook(trial);
    if (downloader().downloadingJobWithLibID(trial.bookID))
        downloader().cancelJobByID(trial.bookID);
    else if (!trial.isDownloaded() && !downloader().download(trial))
        Toast::show("下载试读失败");
    item_.updateModel();
}

void ItemDownloads::updateBook(Book book)
{
    logTransfer("updateSubbook", book);
    downloader().download(book);
    item_.updateModel();
}

void ItemDownloads::discard(const Book& book)
{
    logTransfer("cancelDownloadSubbook", book);
    downloader().discardDownload(book.bookID);
}

void ItemDownloads::closeDownload(Book book)
{
    discard(book);
    item_.updateModel();
}

void ItemDownloads::deleteDownloadedBook(Book book)
{
    DictStatistics::logBasicCarvileEventWithType(EventType::Action, "removeSubbook", {}, book.bookID);
    downloader().removeItems({book.bookID});
    item_.updateModel();
}

void ItemDownloads::removeJobTmpFile(const Book& book)
{
    if (Book::isUsableId(book.bookID))
        BSDownloadLibJob::jobForBook(book)->discardPartial();
}

void ItemDownloads::downloadAll()
{
    if (item_.isAllSubBooksDownloaded())
        return;
    BookRecords::transaction([this] {
        BookRecords::updateDownloadStatus(DownloadStatus::Downloading, item_.libID());
        // The downloader takes no second job for a part that is on its way.
        for (const Book& part : item_.subBooks()) {
            if (part.downloadStatus != DownloadStatus::Done)
                downloader().download(part);
        }
    });
    item_.updateModel();
}

void ItemDownloads::stopAll()
{
    BookRecords::transaction([this] {
        BookRecords::updateDownloadStatus(DownloadStatus::Stopped, item_.libID());
        // From the last, so that none that waits is started in the place of one that has just been given up.
        for (auto part = item_.subBooks().rbegin(); part != item_.subBooks().rend(); ++part) {
            if (part->downloadStatus == DownloadStatus::Downloading)
                discard(*part);
        }
    });
    item_.updateModel();
}
