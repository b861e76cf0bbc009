/*
 * Keeps the SQL for the tables in the wordbook's file and for the few names read from them.
 */
#include "wordbooklegacy/LegacyTables.h"

namespace LegacyTables {

bool createWordBook(Database& database)
{
    // The key spans word and owner, so two accounts can each hold the same word, while a second
    // row for one of them is a conflict.
    return database.execute("CREATE TABLE IF NOT EXISTS WORDBOOK (WORD TEXT, DATE TEXT, TIME TEXT, INTP TEXT, TS TEXT,"
                            " OP TEXT, USERNAME TEXT, PRIMARY KEY(WORD, USERNAME))");
}

bool createAccountTables(Database& database)
{
    // `secure_delete` comes first so that SQLite overwrites the old passwords with zeros. USERINFO
    // gets an empty row if it has none, because later saves only update.
    return database.executeScript(R"(
        PRAGMA secure_delete = ON;
        CREATE TABLE IF NOT EXISTS USERINFO (USERNAME TEXT, PASSWD TEXT);
        INSERT INTO USERINFO SELECT '', '' WHERE NOT EXISTS (SELECT 1 FROM USERINFO);
        UPDATE USERINFO SET PASSWD = '' WHERE PASSWD <> '';
        CREATE TABLE IF NOT EXISTS USERTS (USERNAME TEXT, TS TEXT);
        CREATE TABLE IF NOT EXISTS TAGTABLE (WORD TEXT, TAG TEXT, USERNAME TEXT);
        CREATE TABLE IF NOT EXISTS LASTLOGIN (USERNAME TEXT PRIMARY KEY);
    )");
}

QString userName(Database& database)
{
    return database.value("SELECT USERNAME FROM USERINFO").toString();
}

QString lastSyncedUser(Database& database)
{
    return database.value("SELECT USERNAME FROM USERTS ORDER BY TS DESC").toString();
}

std::optional<QString> lastLoginUser(Database& database)
{
    const QVariant user = database.value("SELECT USERNAME FROM LASTLOGIN");
    // No row means that no login was recorded; a row with an empty name is a login as nobody.
    return user.isValid() ? std::optional(user.toString()) : std::nullopt;
}

bool recordFirstLogin(Database& database, const QString& user)
{
    // Once a row exists the SELECT yields nothing, so the first name stays.
    return database.execute("INSERT INTO LASTLOGIN SELECT ? WHERE NOT EXISTS (SELECT 1 FROM LASTLOGIN)", {user});
}

} // namespace LegacyTables
