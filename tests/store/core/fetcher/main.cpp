// fetch-item CONTAINER ID: downloads or updates one item of the store, in a process that a test may kill.
// It prints the first page of what is installed before and after, and succeeds if the item is then up to date.

#include "books/DataEngine.h"
#include "core/NotificationCenter.h"
#include "core/Paths.h"
#include "core/Reachability.h"
#include "storecore/StoreNotifications.h"
#include "storecore/database/BookRecords.h"
#include "storecore/download/BSDownloader.h"
#include "storecore/download/ItemFiles.h"
#include "storecore/protocol/StoreClient.h"

#include <QCoreApplication>

#include <iostream>

namespace {

void printFirstPage(const char* caption, const QString& id)
{
    const auto book = ItemFiles::of(id)->isInstalled() ? DataEngine::sharedInstance().openBook(id) : nullptr;
    const auto page =
        book ? book->pages()->getBookSectionHtml(book->getBookCatalog().sections().front().id) : std::nullopt;
    std::cout << caption << page.value_or("nothing").simplified().toStdString() << std::endl;
}

[[noreturn]] void finish(const QString& id)
{
    printFirstPage("after: ", id);
    std::_Exit(BookRecords::downloadStatusOfBook(id) == DownloadStatus::Done ? EXIT_SUCCESS : EXIT_FAILURE);
}

} // namespace

int main(int argc, char** argv)
{
    const QCoreApplication application(argc, argv);
    const QString id = QCoreApplication::arguments().value(2);
    Paths::setContainer(QCoreApplication::arguments().value(1));
    Reachability::force(Reachability::Status::WiFi);
    printFirstPage("before: ", id);

    for (const QString& name : {Notifications::kDownloadFinished, Notifications::kDownloadFailed})
        NotificationCenter::observe(Owner::app(), name, [&] { finish(id); });
    StoreClient::call(Owner::app(), BSRequestMethodFactory::requestMethodOfLibrary(id), [&](const StoreReply& reply) {
        BookRecords::insertBooksWithLibInfo(BSMsgLibInfo(reply.value));
        const Book book = BookRecords::bookInfoByID(id).value();
        if (book.downloadStatus == DownloadStatus::Done || !BSDownloader::sharedInstance().download(book))
            finish(id);
    });
    return QCoreApplication::exec();
}
