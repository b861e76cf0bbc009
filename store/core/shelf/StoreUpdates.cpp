/*
 * Two questions put to the server: how much its catalogue has grown, and what has changed in the
 * books on the shelf. The second reads the shelf on the low priority queue, sends the items'
 * methods in batches, and hands each answer back to that queue to be written to the database. Each
 * batch is asked for after the one before has been answered, so a failure ends the chain and keeps
 * what was already stored.
 */
#include "storecore/shelf/StoreUpdates.h"

#include "core/Json.h"
#include "core/NotificationCenter.h"
#include "core/Setting.h"
#include "core/WorkQueues.h"
#include "storecore/StoreNotifications.h"
#include "storecore/database/BookRecords.h"
#include "storecore/database/Collections.h"
#include "storecore/protocol/StoreClient.h"
#include "storecore/shelf/Shelf.h"

namespace StoreUpdates {
namespace {

/// The methods travel in the address, of which servers take a few thousand characters.
constexpr qsizetype kMethodsPerRequest = 25;

const Setting<int> updateNumber{"default_key_bsBook_updateNum"};

QList<BSRequestMethod> libraryMethods()
{
    QList<BSRequestMethod> methods;
    for (const Shelf::Item& item : Shelf::items()) {
        const QString& id = item.book.bookID;
        // Placeholder ids are left out, so no library request is built for them.
        if (!id.startsWith(Collections::kItemPlaceholder) && !id.startsWith(Collections::kListPlaceholder))
            methods.append(BSRequestMethodFactory::requestMethodOfLibrary(id));
    }
    return methods;
}

int store(const QJsonArray& results)
{
    BookRecords::transaction([&] {
        for (const QJsonValue& result : results) {
            // Not one that has been taken off the shelf meanwhile.
            if (const BSMsgLibInfo info(result); BookRecords::isBook(info.id()))
                BookRecords::insertBooksWithLibInfo(info);
        }
    });
    // Posted after the transaction, so listeners find the whole batch written.
    NotificationCenter::post(Notifications::kLibraryUpdated);
    return BookRecords::getCountOfUpdatedLibs();
}

void request(Owner owner, const QList<BSRequestMethod>& methods, std::function<void(int)> done)
{
    // Ends the recursion, and also covers a shelf with nothing to ask about.
    if (methods.isEmpty())
        return;
    // With 60 methods the requests carry 25, 25 and 10, and `done` is called once for each batch
    // stored.
    StoreClient::callAll(owner, methods.mid(0, kMethodsPerRequest), [=](const StoreReply& reply) {
        if (!reply)
            return;
        lowPriorityQueue().run(owner, std::bind(store, reply.value.toArray()), done);
        request(owner, methods.mid(kMethodsPerRequest), done);
    });
}

} // namespace

void countNewItems(Owner owner, std::function<void(int)> done)
{
    StoreClient::getJson(owner, BSUtils::bsUpdateNumberURL(), [done](const StoreReply& reply) {
        if (reply.value["updateNum"].isUndefined())
            return;
        // Clamped before the cast, since a number outside the range of int would not survive it.
        const int now = int(std::clamp<qint64>(Json::integer(reply.value["updateNum"]), 0, INT_MAX));
        // With no number stored yet, the new one is compared with itself and gives 0.
        const int before = updateNumber.isSet() ? updateNumber() : now;
        updateNumber.set(now);
        // From 120 to 125 gives 5; a catalogue that has shrunk gives 0, not a negative count.
        done(std::max(0, now - before));
    });
}

void updateLibrary(Owner owner, std::function<void(int)> done)
{
    if (BSUtils::baseServerURL().isEmpty())
        return;
    lowPriorityQueue().run(owner, libraryMethods,
                           [=](const QList<BSRequestMethod>& methods) { request(owner, methods, done); });
}

} // namespace StoreUpdates
