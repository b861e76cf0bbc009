#pragma once

#include "bookslegacy/db/tables/UserRows.h"
#include "bookslegacy/model/Feed.h"

/// A row of the shelf. Times are milliseconds since 1970; the enumerations' numbers are stored.
struct SubscriptionDBRecord {
    enum class Provider { None = 0, Local = 1, Service = 2 };
    /// Each is numbered on its own.
    enum class Resource { Entry = 0, Column = 1, Book = 2, Any = 1000 };

    QString subscripionId;
    QString title;
    qint64 localUpdateTime = 0;
    qint64 serverUpdateTime = 0;
    Provider provider = Provider::None;
    Resource resourceType = Resource::Entry;
    int propertyType = 0;
    int orderId = 0;
    /// The archive of either kind.
    QByteArray entry;

    /// All but the place on the shelf and the local time.
    static SubscriptionDBRecord of(const Rosk::AnyEntry& entry);
};

/// The shelf's rows. A Column comes back with the id, place, time and origin of its row, whatever its archive holds.
class SubscriptionDBTable : public UserRows {
public:
    using Provider = SubscriptionDBRecord::Provider;
    using Resource = SubscriptionDBRecord::Resource;
    using Entries = std::vector<Rosk::AnyEntry>;
    /// By the place on the shelf, or as stored.
    enum class Order { Stored, Ascending, Descending };
    enum class End { Min, Max };

    explicit SubscriptionDBTable(MainDB& db) : UserRows(db, db.subscriptionTable()) {}

    /// False for a name that is no column's.
    bool createIndexOfFields(const QStringList& names);
    bool insertRecords(const std::vector<SubscriptionDBRecord>& records);

    bool updateLocalUpdateTime(qint64 time, const QStringList& ids) { return set("local_update_time", time, ids); }
    bool updateServerUpdateTime(qint64 time, const QStringList& ids) { return set("server_update_time", time, ids); }
    bool updateProvider(Provider provider, const QStringList& ids) { return set("provider", int(provider), ids); }
    bool updatePropertyType(int type, const QStringList& ids) { return set("property_type", type, ids); }
    bool updateOrderId(int orderId, const QString& id) { return set("order_id", orderId, {id}); }
    /// The lists pair by position. False when there are too few numbers.
    bool updateOrderIds(const QList<int>& orderIds, const QStringList& ids);
    /// Its place, origin and local time stay, and so does its title in the row if it now has none.
    bool updateEntry(const Rosk::AnyEntry& entry);
    /// The row stays under the old id too.
    bool updateSubscriptionId(const QString& id, const QString& newId) { return copy(ofId(id), ofId(newId)); }

    bool deleteSubscriptionWithSubscriptionIds(const QStringList& ids);
    /// All of the user's.
    bool deleteSubscription() { return remove({}); }
    bool copySubscriptionFromUser(const QString& toUser) { return copy({}, {{"username", toUser}}); }
    bool copySubscription(const QString& id, const QString& toUser) { return copy(ofId(id), {{"username", toUser}}); }

    bool existSubscriptionWithSubscriptionId(const QString& id) const { return exists(ofId(id)); }
    int selectSubscriptionCount() const { return value("count(*)", {}).toInt(); }
    QStringList selectSubscriptionIdsInEntryIds(const QStringList& ids, Order order = Order::Stored) const;
    QStringList selectSubscriptionIdsWithProvider(Provider provider) const;

    Entries selectEntries(Order order = Order::Stored) const;
    Entries selectEntriesWithSubscriptionIds(const QStringList& ids, Order order = Order::Stored) const;
    Entries selectEntriesWithProvider(Provider provider) const;
    Entries selectEntriesWithResourceType(Resource type) const;
    Entries selectEntriesWithPropertyType(int type) const;
    /// `pattern` is one of SQL's "like".
    Entries selectEntriesLikeTitle(const QString& pattern) const;
    /// With nothing but id and title, for which no archive is read.
    std::vector<Column> selectEntriesWithSubscriptionIdsSimplified(const QStringList& ids) const;
    std::vector<Column> selectEntriesWithOrderIdOrderTypeSimplified(Order order) const;

    // Without a row these answer zero or an empty text.
    QString selectTitleWithSubscriptionId(const QString& id) const;
    qint64 selectLocalUpdateTimeWithSubscriptionId(const QString& id) const;
    qint64 selectServerUpdateTimeWithSubscriptionId(const QString& id) const;
    Provider selectProviderWithSubscriptionId(const QString& id) const;
    int selectMinOrMaxOrderIdWithResourceType(Resource type, End end) const;

private:
    static Values ofId(const QString& id) { return {{"subscription_id", id}}; }
    bool set(const QString& column, const QVariant& to, const QStringList& ids);
    /// `columns` begin with the id.
    std::vector<Row> selectWithIds(const QString& columns, const QStringList& ids, Order order) const;
};
