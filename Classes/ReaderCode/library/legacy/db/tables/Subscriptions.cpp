/*
 * Carries out the shelf operations that span several rows or tables. For writing, entries become
 * records, numbered() gives each a place within its kind, and the shelf table stores them or their
 * places inside one transaction. For reading, entries come from the shelf table, and withFiles()
 * then adds to the books what the table of book files knows.
 */
#include "bookslegacy/db/tables/Subscriptions.h"

#include "bookslegacy/db/tables/BookBasicDBTable.h"
#include "bookslegacy/db/tables/BookCatalogDBTable.h"
#include "bookslegacy/db/tables/PositionTables.h"

bool Subscriptions::saveSubscriptionEntries(std::vector<Column>& entries)
{
    return db_.transaction([&] {
        return std::ranges::all_of(entries, [this](Column& entry) { return db_.saveSubscriptionEntry(entry); });
    });
}

// Places are counted separately for each kind. The map holds the last place used, so counting goes
// on one above it. From the initial position a book, a column and another book get 100002, 12 and
// 100003. Otherwise the kind's highest stored place is the start: after 100007 comes 100008.
std::vector<SubscriptionDBRecord> Subscriptions::numbered(const Entries& entries, bool fromInitialPosition) const
{
    using enum SubscriptionDBRecord::Resource;
    std::map<SubscriptionDBRecord::Resource, int> lastPlace{{Entry, 0}, {Column, 11}, {Book, 100001}};
    if (!fromInitialPosition) {
        for (auto& [kind, place] : lastPlace)
            place = shelf_.selectMinOrMaxOrderIdWithResourceType(kind, SubscriptionDBTable::End::Max);
    }
    std::vector<SubscriptionDBRecord> records;
    for (const Rosk::AnyEntry& entry : entries) {
        SubscriptionDBRecord& record = records.emplace_back(SubscriptionDBRecord::of(entry));
        record.orderId = ++lastPlace[record.resourceType];
    }
    return records;
}

bool Subscriptions::insertSubscriptionEntries(const Entries& entries, qint64 localUpdateTime)
{
    return db_.transaction([&] {
        // Numbering inside the transaction ties the highest places read to the rows inserted
        // behind them.
        auto records = numbered(entries, false);
        for (SubscriptionDBRecord& record : records)
            record.localUpdateTime = localUpdateTime;
        return shelf_.insertRecords(records);
    });
}

bool Subscriptions::updateOrderIdsOfSubscriptionEntries(const Entries& entries, bool fromInitialPosition)
{
    return db_.transaction([&] {
        return std::ranges::all_of(numbered(entries, fromInitialPosition), [this](const SubscriptionDBRecord& record) {
            return shelf_.updateOrderId(record.orderId, record.subscripionId);
        });
    });
}

// Plain entries and other columns pass unchanged, and so does a book without a file record.
Subscriptions::Entries Subscriptions::withFiles(Entries entries) const
{
    for (Rosk::AnyEntry& entry : entries) {
        auto* book = std::get_if<Column>(&entry);
        if (!book || !book->isBookColumn())
            continue;
        if (const auto file = BookBasicDBTable(db_).selectRecordWithBookId(book->entryId)) {
            book->bookFileName = file->fileName;
            book->fileType = BookFileType(file->fileType);
        }
    }
    return entries;
}

Rosk::Feed Subscriptions::detailedFeedOfSubscribedEntries() const
{
    return {.title = "我的订阅",
            .feedId = "Local Subscription",
            .entrys = withFiles(shelf_.selectEntries(SubscriptionDBTable::Order::Ascending))};
}

Subscriptions::Entries Subscriptions::localSubscribedEntries() const
{
    return withFiles(shelf_.selectEntriesWithProvider(SubscriptionDBRecord::Provider::Local));
}

Subscriptions::Entries Subscriptions::subscribedEntriesWithIds(const QStringList& ids) const
{
    return withFiles(shelf_.selectEntriesWithSubscriptionIds(ids));
}

bool Subscriptions::copyBook(const QString& bookId, const QString& toUser)
{
    // The first step that fails ends the chain, and the copies made before it are not kept either.
    return db_.transaction([&] {
        return shelf_.copySubscription(bookId, toUser) && BookBasicDBTable(db_).copyBookFromUser(toUser) &&
               BookCatalogDBTable(db_).copyBook(bookId, toUser) && BookMarkDBTable(db_).copyBook(bookId, toUser) &&
               BookMemoDBTable(db_).copyBook(bookId, toUser) && BookReadInfoDBTable(db_).copyBook(bookId, toUser);
    });
}
