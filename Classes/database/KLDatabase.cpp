/*
 * Stores usage events as JSON in a table until they are deleted by id. prepare creates or renews
 * that table according to the generation number in the file, insertLog trims it as it adds, and
 * the ids that logs returns are what deleteLogs takes.
 */
#include "database/KLDatabase.h"

#include "core/Json.h"

namespace {

/// Kept in the file itself, so that lost settings cannot make it look outdated.
constexpr int kGeneration = 8;

bool prepare(Database& database)
{
    // Nobody is promised that an event is kept, and there are many.
    database.execute("PRAGMA synchronous = NORMAL");
    // A new file reads 0 and gets the table; 1 to 7 have theirs dropped, with its events, and made
    // anew; 8 or more is left alone. An invalid value means that the file could not be read, and
    // preparing fails.
    const QVariant generation = database.value("PRAGMA user_version");
    if (!generation.isValid() || generation.toInt() >= kGeneration)
        return generation.isValid();
    return database.transaction([&] {
        if (generation.toInt() > 0)
            database.execute("drop table if exists dict_logs");
        database.execute("create table if not exists dict_logs(id integer primary key autoincrement, cacheable "
                         "integer,content blob);");
        return database.execute("PRAGMA user_version = " + QString::number(kGeneration));
    });
}

} // namespace

KLDatabase::KLDatabase(const QString& path) : database_(path, "使用记录", prepare) {}

bool KLDatabase::insertLog(const QJsonObject& content, bool cacheable)
{
    return database_.transaction([&] {
        const auto id = database_.insert("insert into dict_logs (cacheable, content) values (?, ?)",
                                         {int(cacheable), Json::write(content).toUtf8()});
        // Ids only grow under autoincrement, so this caps the rows of both kinds together: after
        // id 1500 those up to 500 go, and at most 1000 remain.
        return id && database_.execute("delete from dict_logs where id <= ?", {*id - kMostLogs});
    });
}

int KLDatabase::logsCount(bool cacheable)
{
    return database_.value("select count(1) from dict_logs where cacheable = ?", {int(cacheable)}).toInt();
}

std::vector<KLDatabase::Log> KLDatabase::logs(bool cacheable)
{
    std::vector<Log> logs;
    for (const auto& row :
         database_.query("select id, content from dict_logs where cacheable = ? order by id", {int(cacheable)}))
        logs.push_back({row.integer(0), Json::parse(row.bytes(1)).toObject()});
    return logs;
}

bool KLDatabase::deleteLogs(const std::vector<qint64>& ids)
{
    return database_.transaction([&] {
        return std::ranges::all_of(
            ids, [&](qint64 id) { return database_.execute("delete from dict_logs where id = ?", {id}); });
    });
}
