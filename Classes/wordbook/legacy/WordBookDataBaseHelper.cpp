/*
 * Opens the wordbook's file, upgrades old rows and settles whose words are current. `initDatabase`
 * drives it all: upgrade if the flag file is missing, then placeholder row and account tables,
 * then the users. What the upgrade learns about owners is kept in `hasUsername_` and steers the
 * choice of user after it. The delegate hears of each stage on the way.
 */
#include "wordbooklegacy/WordBookDataBaseHelper.h"

#include "KLWordBookManager/StoredForm.h"
#include "core/Files.h"
#include "wordbooklegacy/LegacyTables.h"

#include <QFile>

WordBookDataBaseHelper::WordBookDataBaseHelper(const QString& folder, WordBookDatabaseDelegate& delegate)
    : KemlinDataBase(folder, LegacyTables::kFileName, "单词本", LegacyTables::createWordBook),
      flagPath_(docPath + "/update_1.1.6.flag"), delegate_(delegate)
{
}

void WordBookDataBaseHelper::initDatabase()
{
    if (database_.open()) {
        if (!QFile::exists(flagPath_)) {
            delegate_.beforeUpdateDatabase();
            updateDatabase();
        }
        // `?1` stands twice for the one bound value. The row is added only if no owner has it yet.
        database_.execute(
            "INSERT INTO WORDBOOK (WORD, DATE, TIME, INTP, TS, OP, USERNAME)"
            " SELECT ?1, ' ', ' ', ' ', '', ' ', '' WHERE NOT EXISTS (SELECT 1 FROM WORDBOOK WHERE WORD = ?1)",
            {LegacyTables::kPlaceholder});
        // Must precede the next two calls, which read USERINFO, USERTS and LASTLOGIN.
        LegacyTables::createAccountTables(database_);
        loadUser();
        findCurrentUser();
    }
    delegate_.initDatabaseFinished();
}

void WordBookDataBaseHelper::findCurrentUser()
{
    // Only the upgrade sets `hasUsername_`, so on later starts this gives the empty name and the
    // row in LASTLOGIN decides. The delegate is then called twice, and the second name counts.
    currentLoginedUser_ = hasUsername_ ? LegacyTables::lastSyncedUser(database_) : QString();
    delegate_.setCurrentLoginUser(currentLoginedUser_);
    if (const auto last = LegacyTables::lastLoginUser(database_)) {
        currentLoginedUser_ = *last;
        delegate_.setCurrentLoginUser(currentLoginedUser_);
    } else {
        LegacyTables::recordFirstLogin(database_, currentLoginedUser_);
    }
}

bool WordBookDataBaseHelper::hasColumn(const QString& table, const QString& column)
{
    // A missing table yields no rows here, just like a missing column, so callers need not ask for
    // the table first.
    return database_.value("SELECT 1 FROM pragma_table_info(?) WHERE name = ? COLLATE NOCASE", {table, column})
        .isValid();
}

bool WordBookDataBaseHelper::updateDatabase()
{
    // The flag is written only after the transaction has succeeded. If just the flag fails, the
    // steps run again, but names with an "@" and texts without a single quote are passed over.
    return database_.transaction([this] { return upgradeRows(); }) && Files::write(flagPath_, {});
}

bool WordBookDataBaseHelper::upgradeRows()
{
    // Has to be asked before the table is replaced, since the new one always has the column.
    hasUsername_ = hasColumn("WORDBOOK", "USERNAME");
    if (!hasUsername_) {
        database_.executeScript(R"(DELETE FROM WORDBOOK WHERE OP = 'remove'; ALTER TABLE WORDBOOK RENAME TO "TEMP")");
        LegacyTables::createWordBook(database_);
    }
    // A word that is there in both forms keeps both rows.
    database_.executeScript(R"(
        UPDATE OR IGNORE WORDBOOK SET WORD = replace(WORD, '''', '""'), INTP = replace(INTP, '''', '""')
        WHERE instr(WORD, '''') OR instr(INTP, '''')
    )");
    // An old version may have left this table behind, having been stopped half-way.
    if (hasColumn("TEMP", "WORD")) {
        // The old rows become anonymous, and each single quote turns into two double ones: don't
        // is kept as don""t. A word that already has an anonymous row in the new table is skipped.
        database_.executeScript(R"(
            INSERT OR IGNORE INTO WORDBOOK (WORD, DATE, TIME, INTP, TS, OP, USERNAME)
            SELECT replace(WORD, '''', '""'), DATE, TIME, replace(INTP, '''', '""'), TS, replace(OP, '''', '""'), ''
            FROM "TEMP";
            DROP TABLE "TEMP"
        )");
    }
    // Tags follow their owner's new name, or they would no longer be found.
    return std::ranges::all_of(std::array{"WORDBOOK", "TAGTABLE"}, [this](const QString& table) {
        return !hasColumn(table, "USERNAME") ||
               database_.execute("UPDATE OR IGNORE " + table +
                                     " SET USERNAME = USERNAME || ? WHERE USERNAME <> '' AND NOT instr(USERNAME, '@')",
                                 {kMailDomain});
    });
}

bool WordBookDataBaseHelper::isWordInWordBook(const QString& word)
{
    // The word is looked up in its stored form, and one marked as removed counts as absent.
    return database_
        .value("SELECT 1 FROM WORDBOOK WHERE WORD = ? AND USERNAME IN (?, '') AND OP <> 'remove'",
               {StoredForm::text(word), currentLoginedUser_})
        .isValid();
}

void WordBookDataBaseHelper::loadUser()
{
    userName = LegacyTables::userName(database_);
}

bool WordBookDataBaseHelper::saveUserInfo()
{
    // Needs no WHERE, as USERINFO is given a row when the tables are made.
    return !userName.isEmpty() && database_.execute("UPDATE USERINFO SET USERNAME = ?", {userName});
}
