/*
 * Stores words, tags and review records in an SQLite file, and each account's sync timestamps in
 * the settings. Text is converted by StoredForm on its way in, so comparisons are made in that
 * form, and restored when lists and tags are read. In queries over the words on show, ?1 and ?2
 * are the two user names from users.visible and further values follow from ?3. Additions and
 * deletions leave their mark in OP for the next sync, with ONSERVER remembering words the server
 * may already hold. Changes of several steps run inside a transaction, which may itself sit inside
 * a caller's.
 */
#include "KLWordBookManager/KLWordBookDb.h"

#include "KLWordBookManager/StoredForm.h"
#include "core/Clock.h"
#include "core/Paths.h"
#include "core/Setting.h"

namespace {

// With a write-ahead log a commit waits for the drive only once.
constexpr auto kSchema = R"(
    PRAGMA journal_mode = WAL;
    PRAGMA cache_size = -16384;
    BEGIN;
    CREATE TABLE IF NOT EXISTS WORDBOOK (WORD TEXT, DATE TEXT, TIME TEXT, INTP TEXT, TS TEXT, OP TEXT, USERNAME TEXT, PRIMARY KEY(WORD,USERNAME));
    CREATE TABLE IF NOT EXISTS USERTS (USERNAME TEXT, TS TEXT);
    CREATE TABLE IF NOT EXISTS TAGTABLE (WORD TEXT, TAG TEXT, USERNAME TEXT);
    CREATE TABLE IF NOT EXISTS REMTABLE (WORD TEXT, PROGRESS TEXT, MODTIME TEXT, STATUS TEXT, USERNAME TEXT, REMTS TEXT, PRIMARY KEY(WORD,USERNAME));
    CREATE TABLE IF NOT EXISTS ONSERVER (WORD TEXT, USERNAME TEXT, PRIMARY KEY(WORD,USERNAME)) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS WORDBOOK_TIME ON WORDBOOK (TIME);
    CREATE INDEX IF NOT EXISTS WORDBOOK_STATE ON WORDBOOK (OP, USERNAME);
    CREATE INDEX IF NOT EXISTS TAGTABLE_WORD ON TAGTABLE (WORD, USERNAME);
    CREATE INDEX IF NOT EXISTS REMTABLE_STAGE ON REMTABLE (PROGRESS, MODTIME);
    COMMIT;
)";

/// The visible words with the tag ?3, or all of them when that is empty.
const QString kListed = QStringLiteral(R"(
    FROM WORDBOOK WHERE OP <> 'remove' AND USERNAME IN (?1, ?2) AND WORD <> ''
    AND (?3 = '' OR EXISTS (SELECT 1 FROM TAGTABLE WHERE WORD = WORDBOOK.WORD AND USERNAME IN (?1, ?2) AND TAG = ?3))
    -- Logged out, a word may stand both among the anonymous ones and among those of the previous account.
    AND (?1 = ?2 OR USERNAME = '' OR NOT EXISTS (SELECT 1 FROM WORDBOOK o WHERE WORD = WORDBOOK.WORD AND USERNAME = ''))
)");

// Stands in wherever an account has no timestamp, and is written on purpose by deleteWords to make
// the next sync start from nothing.
const QString kNoTimestamp = QStringLiteral("0");

// One setting for each account, the name being the end of the key: account abc uses
// default_key_local_timestamp_for_abc.
Setting<QString> wordTimestamp(const QString& account)
{
    return Setting<QString>("default_key_local_timestamp_for_" + account);
}

Setting<QString> remTimestamp(const QString& account)
{
    return Setting<QString>("default_key_rem_timestamp_for_" + account);
}

} // namespace

// Each CREATE in the schema has IF NOT EXISTS, so it can run on a file that is already filled. For
// the same reason, a column added to the schema would not appear in a table that exists.
KLWordBookDb::KLWordBookDb(const QString& fileName) : database_(Paths::documents(fileName), "单词本", QString(kSchema))
{
}

bool KLWordBookDb::addWord(const WordBookUsers& users, const QString& word, const QString& phonetic,
                           const QString& definition)
{
    const QString stored = StoredForm::text(word);
    const QDateTime now = Clock::now();
    return !word.isEmpty() && database_.transaction([&] {
        // Must come before the DELETE, as it reads the old row. If OP was empty or 'remove', the
        // server may hold the word, which the new 'add' row no longer shows. Say a synced word is
        // added again and then deleted: thanks to this entry deleteWord marks it 'remove' instead
        // of erasing it, and the server hears of the deletion.
        database_.execute("INSERT OR IGNORE INTO ONSERVER (WORD, USERNAME) SELECT WORD, USERNAME FROM WORDBOOK"
                          " WHERE USERNAME IN (?1, ?2) AND WORD = ?3 AND OP <> 'add'",
                          users.visible({stored}));
        // Deleting and inserting, rather than updating, also gives the word a new rowid, by which
        // getWords orders words of equal TIME.
        database_.execute("DELETE FROM WORDBOOK WHERE USERNAME IN (?1, ?2) AND WORD = ?3", users.visible({stored}));
        return database_.execute("INSERT INTO WORDBOOK (WORD, DATE, TIME, INTP, TS, OP, USERNAME)"
                                 " VALUES (?, ?, ?, ?, ?, 'add', ?)",
                                 {stored, StoredForm::day(now), StoredForm::moment(now),
                                  StoredForm::text(WordEntry::explanation(phonetic, definition)),
                                  timestamps(users.current).word, users.current});
    });
}

bool KLWordBookDb::deleteWords(const WordBookUsers& users, const QStringList& words)
{
    // An empty list is refused too, since all_of is true for it. One word that is not empty is
    // enough to go on.
    if (std::ranges::all_of(words, &QString::isEmpty))
        return false;
    // Logged out, nobody may speak for the previous account: its next sync fetches everything again.
    if (!users.loggedIn() && !users.previous.isEmpty() && !setTimestamps(users.previous, {kNoTimestamp, kNoTimestamp}))
        return false;
    // The timestamps are settings and cannot join this transaction, so they are reset first. If
    // the deletion then fails, the next sync merely fetches more than it needed to.
    return database_.transaction([&] {
        for (const QString& word : words)
            deleteWord(users, StoredForm::text(word));
        // A word that is not in the book counts as deleted, not as a failure.
        return true;
    });
}

void KLWordBookDb::deleteWord(const WordBookUsers& users, const QString& stored)
{
    const QVariantList word = users.visible({stored});
    if (users.loggedIn()) {
        // Erases the row only if it is an unsent addition that the server cannot know of. This has
        // to precede the UPDATE, which would overwrite the 'add' it looks for. A row that was in
        // step survives it and becomes 'remove' below; for an erased one the UPDATE finds nothing.
        database_.execute("DELETE FROM WORDBOOK WHERE USERNAME = ?1 AND WORD = ?2 AND OP = 'add'"
                          " AND NOT EXISTS (SELECT 1 FROM ONSERVER WHERE USERNAME = ?1 AND WORD = ?2)",
                          {users.current, stored});
        database_.execute("UPDATE WORDBOOK SET OP = 'remove' WHERE USERNAME = ? AND WORD = ?", {users.current, stored});
    } else {
        // Logged out, the rows simply go, with no 'remove' left to be sent in the previous
        // account's name.
        database_.execute("DELETE FROM WORDBOOK WHERE USERNAME IN (?1, ?2) AND WORD = ?3", word);
    }
    database_.execute("DELETE FROM TAGTABLE WHERE USERNAME IN (?1, ?2) AND WORD = ?3", word);
    database_.execute("DELETE FROM REMTABLE WHERE USERNAME IN (?1, ?2) AND WORD = ?3", word);
}

QSet<QString> KLWordBookDb::storedWords(const WordBookUsers& users)
{
    QSet<QString> words;
    // The words stay in stored form. One that stands under both user names enters the set once.
    database_.forEachRow("SELECT WORD FROM WORDBOOK WHERE OP <> 'remove' AND USERNAME IN (?1, ?2)", users.visible(),
                         [&](const Database::Row& row) { words.insert(row.text(0)); });
    return words;
}

QStringList KLWordBookDb::getAllTags(const WordBookUsers& users)
{
    QStringList tags;
    for (const auto& row :
         database_.query("SELECT DISTINCT TAG FROM TAGTABLE WHERE USERNAME IN (?1, ?2)", users.visible()))
        tags.append(StoredForm::restore(row.text(0)));
    return tags;
}

int KLWordBookDb::getWordsNumWithTag(const WordBookUsers& users, const QString& tag)
{
    // Counts with the same condition that getWords lists by, so the number and the list agree.
    return database_.value("SELECT count(*)" + kListed, users.visible({StoredForm::text(tag)})).toInt();
}

WordGroups KLWordBookDb::getWords(const WordBookUsers& users, const WordFilter& filter, std::optional<int> limit)
{
    const bool byDate = filter.order == WordOrder::ByDate;
    // The shared condition uses ?1 to ?3, which makes the limit ?4. SQLite takes a negative limit,
    // the -1 passed below, as none.
    const QString select = byDate ? "SELECT WORD, INTP, DATE" + kListed + "ORDER BY TIME DESC, rowid DESC LIMIT ?4"
                                  : "SELECT WORD, INTP" + kListed + "ORDER BY WORD LIMIT ?4";
    // The map sorts the groups by key, while the words within a group keep the order of the query.
    std::map<QString, QList<WordEntry>> byKey;
    const auto file = [&](const Database::Row& row) {
        WordEntry entry{StoredForm::restore(row.text(0)), StoredForm::restore(row.text(1))};
        auto& group = byKey[byDate ? row.text(2) : getFirstCharCategory(entry.word)];
        group.append(std::move(entry));
    };
    // If the reading fails, nothing is returned, rather than a list cut short.
    if (!database_.forEachRow(select, users.visible({StoredForm::text(filter.tag), limit.value_or(-1)}), file))
        return {};
    WordGroups groups;
    for (auto& [key, words] : byKey)
        groups.append({key, std::move(words)});
    // The map puts the oldest day first, so the groups are turned round; the words inside them are
    // newest first already. This relies on the text of a day sorting in order of time.
    if (byDate)
        std::ranges::reverse(groups);
    return groups;
}

bool KLWordBookDb::hasUnSyncedWordsForUser(const QString& account)
{
    // One row is enough to know, and the value is invalid when there is none.
    return database_.value("SELECT 1 FROM WORDBOOK WHERE OP IN ('add', 'remove') AND USERNAME = ? LIMIT 1", {account})
        .isValid();
}

int KLWordBookDb::getNumOfSyncedWordForUser(const QString& account)
{
    return database_.value("SELECT count(*) FROM WORDBOOK WHERE OP = '' AND USERNAME = ?", {account}).toInt();
}

bool KLWordBookDb::carryWordsFromUser(const QString& from, const QString& to)
{
    const SyncTimestamps stamps = timestamps(to);
    // The account's own row stays, unless it is an unsent deletion of the word that now arrives.
    const QString replaced = R"( FROM WORDBOOK WHERE OP = 'remove' AND USERNAME = ?2
        AND EXISTS (SELECT 1 FROM WORDBOOK o WHERE WORD = WORDBOOK.WORD AND USERNAME = ?1 AND OP <> 'remove'))";
    // The order of the steps matters. Say the target has an unsent deletion of a word that the
    // source still has: ONSERVER notes it while the row exists, the row is deleted, and only then
    // is there room for the 'add' row, since INSERT OR IGNORE skips a word the target already has.
    return database_.transaction([&] {
        database_.execute("INSERT OR IGNORE INTO ONSERVER (WORD, USERNAME) SELECT WORD, USERNAME" + replaced,
                          {from, to});
        database_.execute("DELETE" + replaced, {from, to});
        // Inserting in the order of rowid keeps the sequence of words with equal TIME.
        database_.execute("INSERT OR IGNORE INTO WORDBOOK (WORD, DATE, TIME, INTP, TS, OP, USERNAME)"
                          " SELECT WORD, DATE, TIME, INTP, ?3, 'add', ?2 FROM WORDBOOK"
                          " WHERE OP IN ('add', '') AND USERNAME = ?1 ORDER BY rowid",
                          {from, to, stamps.word});
        // Runs after the words have arrived, because it takes records only for words the target
        // now shows. A record the target already has wins, and those with PROGRESS '-1' stay
        // behind.
        database_.execute(
            "INSERT OR IGNORE INTO REMTABLE (WORD, PROGRESS, MODTIME, STATUS, USERNAME, REMTS)"
            " SELECT WORD, PROGRESS, MODTIME, '1', ?2, ?3 FROM REMTABLE r"
            " WHERE USERNAME = ?1 AND PROGRESS <> '-1'"
            " AND EXISTS (SELECT 1 FROM WORDBOOK WHERE WORD = r.WORD AND USERNAME = ?2 AND OP <> 'remove')",
            {from, to, stamps.rem});
        // An empty name means the anonymous words, which are erased once copied, in the same
        // transaction, so a failure cannot lose them. The rows of a named account are left alone.
        return !from.isEmpty() || database_.executeScript("DELETE FROM WORDBOOK WHERE USERNAME = '';"
                                                          "DELETE FROM REMTABLE WHERE USERNAME = ''");
    });
}

SyncTimestamps KLWordBookDb::timestamps(const QString& account)
{
    SyncTimestamps stamps{wordTimestamp(account)(), remTimestamp(account)()};
    // Only the word timestamp falls back to the USERTS table. With no settings and 57 in that
    // table, the answer is 57 for words and 0 for review records.
    if (stamps.word.isEmpty())
        stamps.word = database_.value("SELECT TS FROM USERTS WHERE USERNAME = ?", {account}).toString();
    for (QString* stamp : {&stamps.word, &stamps.rem}) {
        if (stamp->isEmpty())
            *stamp = kNoTimestamp;
    }
    return stamps;
}

bool KLWordBookDb::setTimestamps(const QString& account, const SyncTimestamps& timestamps)
{
    wordTimestamp(account).set(timestamps.word);
    remTimestamp(account).set(timestamps.rem);
    // Settings are first changed in memory; this result tells whether they have reached the disk.
    return UserDefaults::standard().synchronize();
}
