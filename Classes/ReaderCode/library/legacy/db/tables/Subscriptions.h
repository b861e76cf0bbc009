#pragma once

#include "bookslegacy/db/tables/SubscriptionDBTable.h"

/// The user's shelf as a whole, with entries of any kind: what takes more than one row or table. Each change is one
/// transaction.
class Subscriptions {
public:
    using Entries = SubscriptionDBTable::Entries;

    explicit Subscriptions(MainDB& db) : db_(db), shelf_(db) {}

    /// As MainDB::saveSubscriptionEntry(), for each.
    bool saveSubscriptionEntries(std::vector<Column>& entries);
    /// Each goes behind the others of its kind. No book's file is recorded.
    bool insertSubscriptionEntries(const Entries& entries, qint64 localUpdateTime);
    /// Numbers the entries in their order: from the first place of each kind, or behind its last.
    bool updateOrderIdsOfSubscriptionEntries(const Entries& entries, bool fromInitialPosition);

    // Books come with the name and type of their file.
    Rosk::Feed detailedFeedOfSubscribedEntries() const;
    Entries localSubscribedEntries() const;
    Entries subscribedEntriesWithIds(const QStringList& ids) const;

    /// The book's entry, catalogs, bookmarks, notes and positions, and the file records of all books.
    bool copyBook(const QString& bookId, const QString& toUser);

private:
    std::vector<SubscriptionDBRecord> numbered(const Entries& entries, bool fromInitialPosition) const;
    Entries withFiles(Entries entries) const;

    MainDB& db_;
    SubscriptionDBTable shelf_;
};
