#pragma once

#include "bookslegacy/db/tables/UserRows.h"

struct UserKVDBRecord {
    QString key;
    QString value;
};

/// The user's texts by key. The names of the last imports are among them.
class UserKVDBTable : public UserRows {
public:
    /// The two forms that the first layout had.
    enum class Source { KeysAndValues = 1, SyncTimes = 2 };

    explicit UserKVDBTable(MainDB& db) : UserRows(db, db.userKVTable()) {}

    bool insertRecords(const std::vector<UserKVDBRecord>& records);
    bool deleteUserKV(const QString& key) { return remove({{"user_key", key}}); }
    /// All of the user's.
    bool deleteUserKV() { return remove({}); }
    bool existUserKV(const QString& key) const { return exists({{"user_key", key}}); }
    bool existUserKV() const { return exists({}); }
    std::optional<QString> selectValue(const QString& key) const;
    bool upgradeFromVersion0ToVersion1FromDB(Database& old, Source source);
};
