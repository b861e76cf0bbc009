/*
 * Moves one account's words between the file and the sync. In WORDBOOK, OP is 'add' or 'remove'
 * while a change waits to be sent and empty once the word is in step; in REMTABLE, STATUS is '1'
 * or '0' in the same sense. offerChanges collects what waits, clearChangedWords takes the marks
 * off what the server accepted, and commitSyncingActionList then writes what it sent. Changes made
 * here while a request was under way keep their marks and go out with the next sync.
 */
#include "KLWordBookManager/SyncStore.h"

#include "KLWordBookManager/StoredForm.h"
#include "core/Clock.h"

namespace {

const QString kOutOfPlan = QStringLiteral("-1");

// A time that cannot be read becomes 1970, so the change can still be sent.
QDateTime timeOrEpoch(const QString& stored)
{
    const QDateTime time = StoredForm::dateFromTime(stored);
    return time.isValid() ? time : QDateTime::fromSecsSinceEpoch(0).toUTC();
}

/// In one transaction, since each waits for the drive.
bool writeAll(Database& database, const SyncActions& actions, const std::function<void(const KLSyncAction&)>& step)
{
    return database.transaction([&] {
        std::ranges::for_each(actions, step);
        return true;
    });
}

} // namespace

SyncStore::SyncStore(std::shared_ptr<KLWordBookDb> store, QString account)
    : store_(std::move(store)), database_(store_->database()), account_(std::move(account))
{
}

// Without a single word that is in step or waiting to be deleted, the sync starts from "0". Words
// with OP 'add' do not count, as they may exist on this device alone.
SyncTimestamps SyncStore::resumePoint() const
{
    // The timestamps live outside the file. If the file was lost they must not keep its words from coming back.
    const bool holdsServerWords =
        database_.value("SELECT 1 FROM WORDBOOK WHERE OP IN ('', 'remove') AND USERNAME = ? LIMIT 1", {account_})
            .isValid();
    return holdsServerWords ? store_->timestamps(account_) : SyncTimestamps{"0", "0"};
}

std::optional<SyncActions> SyncStore::offerChanges() const
{
    SyncActions changes;
    // ONSERVER notes the additions that the server may come to hold, before they are sent. Both
    // steps share a transaction, and if it fails nothing is offered.
    const bool noted = database_.transaction([&] {
        changes = unsentChanges();
        return database_.execute("INSERT OR IGNORE INTO ONSERVER (WORD, USERNAME)"
                                 " SELECT WORD, USERNAME FROM WORDBOOK WHERE OP = 'add' AND USERNAME = ?",
                                 {account_});
    });
    return noted ? std::optional(changes) : std::nullopt;
}

// Review records are read first, so that an addition can take its own along. What then remains in
// the map belongs to words without an unsent addition and goes out as a record alone. Deletions
// come last.
SyncActions SyncStore::unsentChanges() const
{
    QMap<QString, KLWordBookRemItem> records;
    for (const auto& row : database_.query(
             "SELECT WORD, PROGRESS, MODTIME FROM REMTABLE WHERE STATUS = '1' AND USERNAME = ?", {account_}))
        records.insert(StoredForm::restore(row.text(0)), {row.text(1), timeOrEpoch(row.text(2))});

    SyncActions changes;
    // Each tag gets its own leading semicolon, so the tags a and b arrive as ";a;b"; writeTags
    // skips the empty part when it splits such a text.
    for (const auto& row : database_.query(R"(
            SELECT WORD, INTP, TIME, (SELECT group_concat(';' || TAG, '') FROM TAGTABLE
                                      WHERE WORD = w.WORD AND USERNAME = w.USERNAME AND TAG <> '')
            FROM WORDBOOK w WHERE OP = 'add' AND USERNAME = ?)",
                                           {account_})) {
        const WordEntry entry{StoredForm::restore(row.text(0)), StoredForm::restore(row.text(1))};
        const KLWordBookItem item{entry.phonetic(), entry.definition(" \n"), StoredForm::restore(row.text(3)),
                                  timeOrEpoch(row.text(2))};
        // take also removes the record from the map, or the loop below would send it a second
        // time.
        changes.append({.word = entry.word, .item = item, .remItem = records.take(entry.word)});
    }
    for (const auto& [word, record] : records.asKeyValueRange())
        changes.append({.word = word, .remItem = record});
    for (const auto& row :
         database_.query("SELECT WORD FROM WORDBOOK WHERE OP = 'remove' AND USERNAME = ?", {account_}))
        changes.append({.word = StoredForm::restore(row.text(0)), .isAdd = false});
    return changes;
}

bool SyncStore::clearChangedWords(const SyncActions& sent) const
{
    if (sent.isEmpty())
        return true;
    // Read again from the file, since the user may have changed words after the commit was
    // gathered.
    QHash<QString, KLSyncAction> unsent;
    for (const KLSyncAction& change : unsentChanges())
        unsent.insert(change.word, change);

    return writeAll(database_, sent, [&](const KLSyncAction& action) {
        // A word with nothing unsent gets a default action, which is an addition; a sent deletion
        // is therefore carried out only if the word still waits to be deleted, not if it was added
        // again.
        const KLSyncAction now = unsent.value(action.word);
        const QString stored = StoredForm::text(action.word);
        const QVariantList word = {stored, account_};
        if (!action.isAdd && !now.isAdd)
            erase(stored);
        // If the explanation was edited in the meantime, the two differ and the word keeps OP
        // 'add', so the newer text is sent next time.
        if (action.withWordInfo() && action.item == now.item) {
            database_.execute("UPDATE WORDBOOK SET OP = '' WHERE WORD = ? AND USERNAME = ?", word);
            database_.execute("DELETE FROM ONSERVER WHERE WORD = ? AND USERNAME = ?", word);
        }
        // Judged apart from the word. A record sent at stage 2 and advanced to 3 since then stays
        // unsent, even if the word itself is settled.
        if (action.withRemInfo() && action.remItem == now.remItem) {
            // A record out of the plan was kept just to tell the server, and has now done so.
            database_.execute(action.remItem.progress == kOutOfPlan
                                  ? "DELETE FROM REMTABLE WHERE WORD = ? AND USERNAME = ?"
                                  : "UPDATE REMTABLE SET STATUS = '0' WHERE WORD = ? AND USERNAME = ?",
                              word);
        }
    });
}

bool SyncStore::commitSyncingActionList(const SyncActions& received, const SyncTimestamps& timestamps) const
{
    // The words first: timestamps that ran ahead of them would hide them for good.
    return writeAll(database_, received, [this](const KLSyncAction& action) { commit(action); }) &&
           store_->setTimestamps(account_, timestamps);
}

// Settles one received action against the state of the word here. An unsent deletion wins over
// whatever the server says, an unsent addition keeps its own text, and a word in step or unknown
// takes the server's version. It runs inside the transaction of writeAll.
void SyncStore::commit(const KLSyncAction& action) const
{
    const QString stored = StoredForm::text(action.word);
    const QVariant state =
        database_.value("SELECT OP FROM WORDBOOK WHERE WORD = ? AND USERNAME = ?", {stored, account_});
    const bool addedHere = state.toString() == u"add";
    if (state.toString() == u"remove")
        return;
    if (!action.isAdd) {
        // A word that was added here again stays, but its former review record has gone with the deletion.
        return addedHere ? writeReview(stored, {}) : erase(stored);
    }
    if (action.withWordInfo()) {
        // The server has this word too, although it still counts as added here, so that is noted
        // in place of overwriting the local explanation. Tags are taken from the server in either
        // case.
        if (addedHere)
            database_.execute("INSERT OR IGNORE INTO ONSERVER (WORD, USERNAME) VALUES (?, ?)", {stored, account_});
        else
            writeWord(stored, action.item);
        if (action.item.tags)
            writeTags(stored, *action.item.tags);
    }
    // A review record alone is ignored for a word that is not in the book, so it leaves no record
    // without a word.
    if (action.withWordInfo() || state.isValid())
        writeReview(stored, action.remItem);
}

// item.time must be set, as it is dereferenced here. DATE is the local day of that time, while
// TIME is in UTC, so the two can name different days.
void SyncStore::writeWord(const QString& stored, const KLWordBookItem& item) const
{
    const QString explanation = WordEntry::explanation(item.phonetic.value_or(""), item.definition.value_or(""));
    database_.execute("INSERT INTO WORDBOOK (WORD, DATE, TIME, INTP, TS, OP, USERNAME)"
                      " VALUES (?1, ?2, ?3, ?4, ?5, '', ?6)"
                      " ON CONFLICT DO UPDATE SET DATE = ?2, TIME = ?3, INTP = ?4, TS = ?5",
                      {stored, StoredForm::day(*item.time), StoredForm::moment(*item.time),
                       StoredForm::text(explanation), item.timeStamp.value_or(""), account_});
}

void SyncStore::writeTags(const QString& stored, const QString& tags) const
{
    // The received list replaces the old one as a whole; an empty list leaves the word without
    // tags.
    database_.execute("DELETE FROM TAGTABLE WHERE WORD = ? AND USERNAME = ?", {stored, account_});
    for (const QString& tag : tags.split(u';', Qt::SkipEmptyParts))
        database_.execute("INSERT INTO TAGTABLE (WORD, TAG, USERNAME) VALUES (?, ?, ?)",
                          {stored, StoredForm::text(tag), account_});
}

// An unset stage counts as out of the plan and removes the record, while a set but empty one
// leaves it as it is. Both statements are limited to STATUS '0', so a review made here and not yet
// sent is never overwritten or deleted.
void SyncStore::writeReview(const QString& stored, const KLWordBookRemItem& record) const
{
    const QString stage = record.progress.value_or(kOutOfPlan);
    if (stage == kOutOfPlan) {
        database_.execute("DELETE FROM REMTABLE WHERE WORD = ? AND USERNAME = ? AND STATUS = '0'", {stored, account_});
    } else if (!stage.isEmpty()) {
        // A record without a time of change counts as changed now, so its interval starts with
        // this sync.
        database_.execute("INSERT INTO REMTABLE (WORD, PROGRESS, MODTIME, STATUS, USERNAME, REMTS)"
                          " VALUES (?1, ?2, ?3, '0', ?4, ?5)"
                          " ON CONFLICT DO UPDATE SET PROGRESS = ?2, MODTIME = ?3, REMTS = ?5 WHERE STATUS = '0'",
                          {stored, stage, StoredForm::moment(record.remModTime.value_or(Clock::now())), account_,
                           record.remTimestamp.value_or("")});
    }
}

// Clears the word from all four tables, for this account only; another account's copy stays. The
// callers run it inside writeAll, so the rows go together or not at all.
void SyncStore::erase(const QString& stored) const
{
    for (const QString table : {"WORDBOOK", "TAGTABLE", "REMTABLE", "ONSERVER"})
        database_.execute("DELETE FROM " + table + " WHERE WORD = ? AND USERNAME = ?", {stored, account_});
}
