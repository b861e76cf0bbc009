/*
 * Joins collections, book records and the downloader into one shelf. Listing merges two
 * collections with facts from the records, and removal takes away files, records and collection
 * entries. Recommendations from a feed are stored in one transaction, whose outcome is remembered
 * in a setting. An item's trial copy is treated as part of it, both when marks are sought and on
 * removal.
 */
#include "storecore/shelf/Shelf.h"

#include "books/DataEngine.h"
#include "core/Json.h"
#include "core/Setting.h"
#include "storecore/database/BookRecords.h"
#include "storecore/database/Collections.h"
#include "storecore/download/BSDownloader.h"

namespace Shelf {
namespace {

constexpr int kItemType = 0;
constexpr int kListType = 37;
constexpr qsizetype kMostRecommendations = 60;

const Setting<bool> recommandLibsLoaded{"default_key_recommand_loaded"};

void takeRecommendation(const QJsonValue& entry, const QSet<QString>& unwanted)
{
    const QJsonValue info = entry["appInfo"];
    const qint64 stated = Json::integer(info["type"]);
    // Types 30, 31 and 33 are all stored as a plain item; 37 stays a list, and other nonzero types
    // are dropped below.
    const qint64 type = stated == 30 || stated == 31 || stated == 33 ? kItemType : stated;
    const QString list = Json::text(info["list"]);
    // An entry that names a list is collected under the list's id, not under its bookId.
    const QString id = list.isEmpty() ? Json::text(entry["bookId"]) : list;
    if ((type != kItemType && type != kListType) || id.isEmpty() || unwanted.contains(id) ||
        Collections::isBookCollectedByUser(id))
        return;
    Collections::collectBookWithTitle(Json::text(entry["title"]), Json::text(entry["coverHref_asapp"]), id, int(type),
                                      Json::text(info["desc"]));
}

} // namespace

QList<Item> items()
{
    const QSet<QString> outdated = BookRecords::idsWithUpdate();
    const QSet<QString> series = BookRecords::idsWithParts();
    QList<Item> all;
    QSet<QString> seen;
    // Subscriptions come first, so an item in both collections appears once, at its place among
    // them.
    for (const QString& user : {Collections::kSubscriptions, Collections::kDefault}) {
        for (const Book& book : Collections::booksCollectdbyUser(user)) {
            if (!seen.contains(book.bookID))
                all.append({book, outdated.contains(book.bookID), series.contains(book.bookID)});
            seen.insert(book.bookID);
        }
    }
    return all;
}

bool hasMarks(const Book& book)
{
    // Parts and the trial copy have ids of their own, so marks made in them would be missed by
    // asking for the item alone.
    const QList<Book> copies = BookRecords::boundPartsOfBook(book.bookID) << book << Book::trialBookFromBook(book);
    return std::ranges::any_of(
        copies, [](const Book& copy) { return DataEngine::sharedInstance().getBookMgr().hasMarks(copy.bookID); });
}

void remove(const Book& book)
{
    const Book trial = Book::trialBookFromBook(book);
    // Outside the transaction: on a full disk that fails, and removing files is what helps.
    BSDownloader::sharedInstance().removeFile(trial);
    BSDownloader::sharedInstance().removeFile(book);
    BookRecords::transaction([&] {
        BookRecords::deleteBook(trial.bookID);
        BookRecords::deleteBook(book.bookID);
        // The item has to leave both collections, because items() would go on showing it from the
        // other.
        Collections::unCollectBook(book.bookID);
        Collections::unCollectBook(book.bookID, Collections::kSubscriptions);
    });
}

bool hasRecommendations()
{
    return recommandLibsLoaded();
}

void takeRecommendations(const QJsonArray& entries, const QSet<QString>& unwanted)
{
    const bool stored = BookRecords::transaction([&] {
        // The limit counts entries looked at, not items added: those that are skipped use up
        // places too.
        for (qsizetype index = 0; index < std::min(entries.size(), kMostRecommendations); ++index)
            takeRecommendation(entries[index], unwanted);
    });
    // Set from the outcome, so a failed transaction leaves hasRecommendations() false. A feed
    // whose entries were all skipped still counts as loaded if the transaction succeeds.
    recommandLibsLoaded.set(stored);
}

} // namespace Shelf
