/*
 * Keeps texts by key for each user and imports them from two older tables. New records get the
 * database's user, while imported rows keep the user named in them.
 */
#include "bookslegacy/db/tables/UserKVDBTable.h"

namespace {

DBFWTable::Values rowOf(const QString& user, const QString& key, const QString& value)
{
    return {{"username", user}, {"user_key", key}, {"user_value", value}};
}

} // namespace

bool UserKVDBTable::insertRecords(const std::vector<UserKVDBRecord>& records)
{
    return forEach(records, [this](const UserKVDBRecord& record) {
        return table_.insertRecord(rowOf(db_.user(), record.key, record.value));
    });
}

std::optional<QString> UserKVDBTable::selectValue(const QString& key) const
{
    // An invalid value means no row, which keeps a missing key apart from an empty text.
    const QVariant stored = value("user_value", {{"user_key", key}});
    return stored.isValid() ? std::optional(stored.toString()) : std::nullopt;
}

bool UserKVDBTable::upgradeFromVersion0ToVersion1FromDB(Database& old, Source source)
{
    switch (source) {
    case Source::KeysAndValues:
        return upgrade(old, "fields2", [](const Row& row) {
            return rowOf(row.text("user_name"), row.text("mykey"), row.text("myvalue"));
        });
    case Source::SyncTimes:
        return upgrade(old, "fields", [](const Row& row) {
            // The time becomes text under a fixed key: 1500 is stored as "1500".
            return rowOf(row.text("user_name"), "sync_time", QString::number(row.integer("last_cache_time")));
        });
    }
    return false;
}
