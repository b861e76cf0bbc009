/*
 * Stores a user's shelf as rows and reads it back. An entry is written as an archive that holds it
 * whole, and beside it as columns for queries to search and sort by. Whole reads decode the
 * archive and then set the row's id, place, time and origin on a Column, while the simplified
 * reads touch no archive. Lists are written through forEach() as one transaction. Conditions get
 * the user from UserRows, except in the two queries spelled out here, which name the user
 * themselves.
 */
#include "bookslegacy/db/tables/SubscriptionDBTable.h"

#include <QJsonArray>
#include <QJsonDocument>

namespace {

using Rows = std::vector<Database::Row>;

// entriesOf() reads these by name, so a column it comes to need must be added here too.
const QString kWhole = "subscription_id, subscription_data, server_update_time, order_id, provider, property_type";
// Read by position: the id must stay first and the title second.
const QString kLight = "subscription_id, subscription_title";

// The enumerator's number picks the text, so kOrders must keep the sequence of Order: Descending
// is 2 and gives "order_id desc".
QString sqlOf(SubscriptionDBTable::Order order)
{
    constexpr const char* kOrders[] = {"rowid", "order_id asc", "order_id desc"};
    return kOrders[int(order)];
}

QByteArray encoded(const Rosk::AnyEntry& any)
{
    return std::visit([](const auto& entry) { return KeyedArchive::encode(entry); }, any);
}

// Each archive is tried as a Column first and as a plain entry second. A row whose archive is
// neither is left out without an error, so there may be fewer entries than rows. A plain entry
// comes back just as archived.
SubscriptionDBTable::Entries entriesOf(const Rows& rows)
{
    SubscriptionDBTable::Entries entries;
    for (const Database::Row& row : rows) {
        const QByteArray archive = row.bytes("subscription_data");
        if (auto column = KeyedArchive::decode<Column>(archive)) {
            column->entryId = row.text("subscription_id");
            column->orderId = int(row.integer("order_id"));
            column->updated = row.integer("server_update_time");
            column->isLocalColumn = row.integer("provider") == int(SubscriptionDBRecord::Provider::Local);
            // The row's type fills in only where the archive's book data equals the default;
            // otherwise the archived type stands.
            if (column->roskBook == RoskBook())
                column->roskBook.type = int(row.integer("property_type"));
            entries.emplace_back(std::move(*column));
        } else if (auto entry = KeyedArchive::decode<Rosk::Entry>(archive)) {
            entries.emplace_back(std::move(*entry));
        }
    }
    return entries;
}

std::vector<Column> lightEntriesOf(const Rows& rows)
{
    std::vector<Column> entries;
    for (const Database::Row& row : rows)
        entries.push_back({{.entryId = row.text(0), .title = row.text(1)}});
    return entries;
}

QStringList idsOf(const Rows& rows)
{
    QStringList ids;
    for (const Database::Row& row : rows)
        ids.append(row.text(0));
    return ids;
}

} // namespace

// A plain entry keeps the defaults None, Entry and 0. A book column that is not local gets
// provider 2 and resource type 2.
SubscriptionDBRecord SubscriptionDBRecord::of(const Rosk::AnyEntry& any)
{
    const Rosk::Entry& entry = Rosk::entryOf(any);
    SubscriptionDBRecord record{
        .subscripionId = entry.entryId, .title = entry.title, .serverUpdateTime = entry.updated, .entry = encoded(any)};
    if (const auto* column = std::get_if<Column>(&any)) {
        record.provider = column->isLocalColumn ? Provider::Local : Provider::Service;
        record.resourceType = column->isBookColumn() ? Resource::Book : Resource::Column;
        record.propertyType = column->roskBook.type;
    }
    return record;
}

// The names become part of the SQL text, so each must first prove to be "pk" or a field of the
// table. One unknown name and nothing is executed; an empty list succeeds without an index.
bool SubscriptionDBTable::createIndexOfFields(const QStringList& names)
{
    const auto isColumn = [this](const QString& name) {
        return name == "pk" || std::ranges::count(table_.fields(), name, &DBFWTable::Field::name) > 0;
    };
    const QString sql = QString("create index if not exists %1_idx on %1(%2)").arg(table_.name(), names.join(", "));
    return names.isEmpty() || (std::ranges::all_of(names, isColumn) && table_.database().execute(sql));
}

bool SubscriptionDBTable::insertRecords(const std::vector<SubscriptionDBRecord>& records)
{
    return forEach(records, [this](const SubscriptionDBRecord& record) {
        return table_.insertRecord(own({{"subscription_id", record.subscripionId},
                                        {"subscription_title", record.title},
                                        {"local_update_time", record.localUpdateTime},
                                        {"server_update_time", record.serverUpdateTime},
                                        {"provider", int(record.provider)},
                                        {"resource_type", int(record.resourceType)},
                                        {"property_type", record.propertyType},
                                        {"order_id", record.orderId},
                                        {"subscription_data", record.entry}}));
    });
}

// Makes one update per id. An id without a row counts as done, since update() accepts that.
bool SubscriptionDBTable::set(const QString& column, const QVariant& to, const QStringList& ids)
{
    return forEach(ids, [&](const QString& id) { return update({{column, to}}, ofId(id)); });
}

// The size is checked before anything is written, which also keeps the index into `orderIds` in
// range. With numbers 5, 3, 9 and ids a, b, the row a gets 5, b gets 3 and the 9 is ignored.
bool SubscriptionDBTable::updateOrderIds(const QList<int>& orderIds, const QStringList& ids)
{
    qsizetype next = 0;
    return orderIds.size() >= ids.size() &&
           forEach(ids, [&](const QString& id) { return updateOrderId(orderIds[next++], id); });
}

bool SubscriptionDBTable::updateEntry(const Rosk::AnyEntry& any)
{
    const Rosk::Entry& entry = Rosk::entryOf(any);
    // Time and type are written along with the archive because entriesOf() takes a Column's time
    // from the row and selectEntriesWithPropertyType() searches the type there.
    Values changes{{"server_update_time", entry.updated},
                   {"property_type", entry.roskBook.type},
                   {"subscription_data", encoded(any)}};
    if (!entry.title.isEmpty())
        changes.insert("subscription_title", entry.title);
    return update(changes, ofId(entry.entryId));
}

bool SubscriptionDBTable::deleteSubscriptionWithSubscriptionIds(const QStringList& ids)
{
    return forEach(ids, [this](const QString& id) { return remove(ofId(id)); });
}

// The ids travel as one JSON array in a single parameter, which json_each() unfolds into rows, so
// they need neither quoting nor a placeholder each: a and b become ["a","b"]. An empty list finds
// nothing. The result follows `order`, not the list, and a repeated id gives its row once.
Rows SubscriptionDBTable::selectWithIds(const QString& columns, const QStringList& ids, Order order) const
{
    const QString list = QJsonDocument(QJsonArray::fromStringList(ids)).toJson(QJsonDocument::Compact);
    // This goes past UserRows::select(), so the condition has to name the user here.
    return table_.database().query("select " + columns + " from " + table_.name() +
                                       " where subscription_id in (select value from json_each(?)) and username = ?"
                                       " order by " +
                                       sqlOf(order),
                                   {list, db_.user()});
}

QStringList SubscriptionDBTable::selectSubscriptionIdsInEntryIds(const QStringList& ids, Order order) const
{
    return idsOf(selectWithIds("subscription_id", ids, order));
}

QStringList SubscriptionDBTable::selectSubscriptionIdsWithProvider(Provider provider) const
{
    return idsOf(select("subscription_id", {{"provider", int(provider)}}));
}

SubscriptionDBTable::Entries SubscriptionDBTable::selectEntries(Order order) const
{
    return entriesOf(select(kWhole, {}, sqlOf(order)));
}

SubscriptionDBTable::Entries SubscriptionDBTable::selectEntriesWithSubscriptionIds(const QStringList& ids,
                                                                                   Order order) const
{
    return entriesOf(selectWithIds(kWhole, ids, order));
}

SubscriptionDBTable::Entries SubscriptionDBTable::selectEntriesWithProvider(Provider provider) const
{
    return entriesOf(select(kWhole, {{"provider", int(provider)}}));
}

SubscriptionDBTable::Entries SubscriptionDBTable::selectEntriesWithResourceType(Resource type) const
{
    return entriesOf(select(kWhole, {{"resource_type", int(type)}}));
}

SubscriptionDBTable::Entries SubscriptionDBTable::selectEntriesWithPropertyType(int type) const
{
    return entriesOf(select(kWhole, {{"property_type", type}}));
}

// Searches the title column, which can differ from the archived title after updateEntry() got an
// entry without one. The caller supplies the wildcards: "%sea%" finds the text anywhere in a
// title.
SubscriptionDBTable::Entries SubscriptionDBTable::selectEntriesLikeTitle(const QString& pattern) const
{
    const QString sql =
        "select " + kWhole + " from " + table_.name() + " where username = ? and subscription_title like ?";
    return entriesOf(table_.database().query(sql, {db_.user(), pattern}));
}

// Rows whose archive cannot be decoded appear here too, unlike in the whole reads.
std::vector<Column> SubscriptionDBTable::selectEntriesWithSubscriptionIdsSimplified(const QStringList& ids) const
{
    return lightEntriesOf(selectWithIds(kLight, ids, Order::Stored));
}

std::vector<Column> SubscriptionDBTable::selectEntriesWithOrderIdOrderTypeSimplified(Order order) const
{
    return lightEntriesOf(select(kLight, {}, sqlOf(order)));
}

QString SubscriptionDBTable::selectTitleWithSubscriptionId(const QString& id) const
{
    return value("subscription_title", ofId(id)).toString();
}

qint64 SubscriptionDBTable::selectLocalUpdateTimeWithSubscriptionId(const QString& id) const
{
    return value("local_update_time", ofId(id)).toLongLong();
}

qint64 SubscriptionDBTable::selectServerUpdateTimeWithSubscriptionId(const QString& id) const
{
    return value("server_update_time", ofId(id)).toLongLong();
}

SubscriptionDBTable::Provider SubscriptionDBTable::selectProviderWithSubscriptionId(const QString& id) const
{
    return Provider(value("provider", ofId(id)).toInt());
}

// Without matching rows, SQL's min and max still give one row, holding null, which toInt() turns
// into 0. Any drops the condition, so the answer spans all kinds.
int SubscriptionDBTable::selectMinOrMaxOrderIdWithResourceType(Resource type, End end) const
{
    const Values condition = type == Resource::Any ? Values() : Values{{"resource_type", int(type)}};
    return value(end == End::Min ? "min(order_id)" : "max(order_id)", condition).toInt();
}
