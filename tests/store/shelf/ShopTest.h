#pragma once

#include "standin/protocols/StoreService.h"
#include "storecore/database/BookRecords.h"
#include "storecore/database/Collections.h"
#include "storecore/download/BSDownloader.h"
#include "storecore/protocol/StoreClient.h"
#include "testapp/AppTest.h"

/// The whole app beside the stand-in's shop.
class ShopTest : public OnlineAppTest {
protected:
    static inline const QString kApi = "/carvile/api";
    static inline const QString kPackages = "/carvile/downloadlib";

    /// Puts an item on the shelf, as its page does.
    static Book collect(const QString& id)
    {
        const auto reply = answerOf<StoreReply>([&](auto done) {
            StoreClient::call(Owner::app(), BSRequestMethodFactory::requestMethodOfLibrary(id), done);
        });
        // The records come first, because the book is read back from them. `value` throws if the
        // item was not stored, which ends the test here.
        BookRecords::insertBooksWithLibInfo(BSMsgLibInfo(reply.value));
        const Book book = BookRecords::bookInfoByID(id).value();
        Collections::collectBook(book.bookID);
        return book;
    }

    static void download(const QString& id)
    {
        BSDownloader::sharedInstance().download(collect(id));
        waitForStatus(id, DownloadStatus::Done);
    }

    static void waitForStatus(const QString& id, DownloadStatus status)
    {
        // The status can be right while the job still exists, and a following step could then run
        // into the old job. Both must hold, or the wait ends in an exception.
        const auto hasEnded = [&] { return !BSDownloader::sharedInstance().downloadingJobWithLibID(id); };
        if (!waitUntil([&] { return BookRecords::downloadStatusOfBook(id) == status && hasEnded(); }))
            throw std::runtime_error(id.toStdString() + " never got status " + std::to_string(int(status)));
    }

    void publishNewVersion(const QString& id)
    {
        server.with<standin::StoreService>([&](standin::StoreService& shop) { shop.publishNewVersion(id); });
    }

    ViewController& front() { return *app->window().visibleScreen(); }
};
