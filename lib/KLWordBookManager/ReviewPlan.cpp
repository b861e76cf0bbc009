/*
 * Runs the review plan on rows of REMTABLE, where PROGRESS is the stage and MODTIME the moment
 * from which its interval counts. No due time is stored: queries compare MODTIME with the latest
 * change that would be due by now. A write that sets a stage also sets STATUS to '1', by which
 * SyncStore finds the records still to be sent. The daily count and the nearest review live in
 * settings outside the file, so they are updated after the database work.
 */
#include "KLWordBookManager/ReviewPlan.h"

#include "KLWordBookManager/ReviewSettings.h"
#include "KLWordBookManager/StoredForm.h"
#include "core/Clock.h"
#include "core/Setting.h"

#include <array>

namespace {

using namespace std::chrono_literals;
using std::chrono::days;

constexpr int kLastStage = 9;
constexpr std::array<std::chrono::seconds, kLastStage> kIntervals = {5min,    30min,   12h,      days(1), days(2),
                                                                     days(4), days(7), days(15), days(30)};
constexpr int kSameMomentSeconds = 10;

const Setting<QString> quotaDay{"review_begin_words_time"};
const Setting<qint64> quotaUsed{"review_begin_words_num"};
const Setting<QString> nearestTime{"nearest_review_time"};
const Setting<int> nearestCount{"nearest_review_num"};

/// The visible records of stage ?3 whose time can be read.
const QString kOfStage = QStringLiteral(" FROM REMTABLE r WHERE USERNAME IN (?1, ?2) AND PROGRESS = ?3"
                                        " AND unixepoch(substr(MODTIME, 1, 19)) IS NOT NULL");

// The stage must be 1 to 9, as it indexes the table less one: stage 1 gives 5 minutes, stage 9
// gives 30 days. Stages -1, 0 and 10 have no interval and must not come here.
qint64 intervalForProgress(int stage)
{
    return kIntervals[stage - 1].count();
}

/// A record of `stage` is due at `moment` when it was last changed no later than this.
QString dueIfChangedBy(int stage, const QDateTime& moment)
{
    // At 12:00 a stage 2 record, with its 30 minutes, is due if it was changed at 11:30 or before.
    // The result is in stored form, so SQL can compare it with MODTIME as text.
    return StoredForm::moment(moment.toUTC().addSecs(-intervalForProgress(stage)));
}

// The stored count belongs to the stored day. On another local day it is taken as 0, so nothing
// has to reset it at midnight.
qint64 startedToday()
{
    return quotaDay() == StoredForm::day(Clock::now()) ? quotaUsed() : 0;
}

// If the quota is lowered to 10 after 30 words were started, this gives 0 and not -20. SQLite
// takes a negative LIMIT as no limit, so makeRemWordsToReviewPlan would start every queued word.
qint64 quotaLeft()
{
    return std::max<qint64>(0, ReviewSettings::dailyQuota() - startedToday());
}

void useQuota(qint64 words)
{
    // The count goes first, because startedToday compares the stored day. With the day set first,
    // yesterday's count would be carried into today.
    quotaUsed.set(startedToday() + words);
    quotaDay.set(StoredForm::day(Clock::now()));
}

} // namespace

ReviewPlan::ReviewPlan(KLWordBookDb& store, WordBookUsers users)
    : store_(store), database_(store.database()), users_(std::move(users))
{
}

bool ReviewPlan::addRemForWords(const QStringList& words)
{
    const QString now = StoredForm::moment(Clock::now());
    const QString timestamp = store_.timestamps(users_.current).rem;
    // With a quota of 30, 28 of it used and 5 words given, this is 2: the first two words enter at
    // stage 1 and the other three wait at stage 0.
    const qint64 starting = std::min<qint64>(quotaLeft(), words.size());
    const bool saved = database_.transaction([&] {
        for (qsizetype index = 0; index < words.size(); ++index) {
            const QString stored = StoredForm::text(words[index]);
            // Finished records go first, since the insert below skips a word that still has one;
            // so a learned word can begin again. The unary plus keeps SQLite from choosing an
            // index on PROGRESS for this condition.
            database_.execute("DELETE FROM REMTABLE WHERE USERNAME IN (?1, ?2) AND WORD = ?3"
                              " AND +PROGRESS IN ('-1', '10')",
                              users_.visible({stored}));
            database_.execute("INSERT INTO REMTABLE (WORD, PROGRESS, MODTIME, STATUS, USERNAME, REMTS)"
                              " SELECT ?3, ?4, ?5, '1', ?1, ?6 WHERE ?3 <> ''"
                              " AND NOT EXISTS (SELECT 1 FROM REMTABLE WHERE USERNAME IN (?1, ?2) AND WORD = ?3)",
                              users_.visible({stored, index < starting ? "1" : "0", now, timestamp}));
        }
        return true;
    });
    // A failed transaction has started nothing and so uses none of the quota.
    if (saved)
        useQuota(starting);
    return saved;
}

// The row stays at stage -1 with STATUS '1' so that the next sync can report it; SyncStore deletes
// it once the server has taken that.
bool ReviewPlan::setNotRemWords(const QStringList& words)
{
    return database_.transaction([&] {
        for (const QString& word : words)
            database_.execute("UPDATE REMTABLE SET PROGRESS = '-1', STATUS = '1'"
                              " WHERE USERNAME IN (?1, ?2) AND WORD = ?3",
                              users_.visible({StoredForm::text(word)}));
        return true;
    });
}

// Stage 3 becomes 4 and stage 9 becomes -1, while -1 and 10 lie outside the range and match no
// row. The new MODTIME starts the next interval. A failed update yields an empty result, which
// does not compare greater than 0, so it reads as false too.
bool ReviewPlan::setNextProgressForWord(const QString& word)
{
    return database_.update(R"(
        UPDATE REMTABLE SET PROGRESS = iif(CAST(PROGRESS AS INTEGER) = ?4, -1, PROGRESS + 1), MODTIME = ?5, STATUS = '1'
        WHERE USERNAME IN (?1, ?2) AND WORD = ?3 AND CAST(PROGRESS AS INTEGER) BETWEEN 0 AND ?4)",
                            users_.visible({StoredForm::text(word), kLastStage, StoredForm::moment(Clock::now())})) > 0;
}

bool ReviewPlan::makeRemWordsToReviewPlan()
{
    // Takes the queued rows with the lowest rowid first, as many as the quota leaves.
    const auto started = database_.update(R"(
        UPDATE REMTABLE SET PROGRESS = '1', MODTIME = ?3, STATUS = '1' WHERE rowid IN
        (SELECT rowid FROM REMTABLE WHERE USERNAME IN (?1, ?2) AND PROGRESS = '0' ORDER BY rowid LIMIT ?4))",
                                          users_.visible({StoredForm::moment(Clock::now()), quotaLeft()}));
    useQuota(started.value_or(0));
    return started.has_value();
}

QSet<QString> ReviewPlan::wordsInReviewPlan()
{
    QSet<QString> words;
    for (const auto& row :
         database_.query("SELECT WORD FROM REMTABLE WHERE USERNAME IN (?1, ?2) AND PROGRESS <> '-1'", users_.visible()))
        words.insert(StoredForm::restore(row.text(0)));
    return words;
}

// Goes from stage 9 down to 1 and asks each stage only for what is still lacking, so the limit
// holds for all stages together. A word with a review record but no WORDBOOK row is still
// returned, without an explanation.
QList<WordEntry> ReviewPlan::getNeedRemWords(int limit)
{
    const QDateTime now = Clock::now();
    QList<WordEntry> due;
    for (int stage = kLastStage; stage >= 1 && due.size() < limit; --stage) {
        const auto rows =
            database_.query("SELECT WORD, (SELECT INTP FROM WORDBOOK WHERE WORD = r.WORD AND USERNAME IN (?1, ?2))" +
                                kOfStage + " AND MODTIME <= ?4 ORDER BY rowid LIMIT ?5",
                            users_.visible({QString::number(stage), dueIfChangedBy(stage, now), limit - due.size()}));
        for (const auto& row : rows)
            due.append({StoredForm::restore(row.text(0)), StoredForm::restore(row.text(1))});
    }
    // Uses the same moment as the search above: a record is either due by then or a candidate for
    // the nearest review, never both.
    findNearest(now);
    return due;
}

// Works in two passes. The first takes from each stage the oldest record that is not yet due and
// keeps the earliest due time; the second counts, over all stages, the records due within the
// window that begins there.
void ReviewPlan::findNearest(const QDateTime& now)
{
    Nearest nearest;
    for (int stage = 1; stage <= kLastStage; ++stage) {
        const QVariant changed =
            database_.value("SELECT MODTIME" + kOfStage + " AND MODTIME > ?4 ORDER BY MODTIME LIMIT 1",
                            users_.visible({QString::number(stage), dueIfChangedBy(stage, now)}));
        // A stage without such a record gives an empty text, which reads as an invalid date and
        // stays invalid after the addition, so the check below passes it over.
        const QDateTime due = StoredForm::dateFromTime(changed.toString()).addSecs(intervalForProgress(stage));
        if (due.isValid() && (!nearest.time.isValid() || due < nearest.time))
            nearest.time = due;
    }
    for (int stage = 1; stage <= kLastStage && nearest.time.isValid(); ++stage) {
        // The window is shifted back by the interval of the stage. For a nearest time of 12:00:00,
        // stage 1 counts changes from 11:55:00 up to but not including 11:55:10.
        const QVariantList span = {QString::number(stage), dueIfChangedBy(stage, nearest.time),
                                   dueIfChangedBy(stage, nearest.time.addSecs(kSameMomentSeconds))};
        nearest.count +=
            database_.value("SELECT count(*)" + kOfStage + " AND MODTIME >= ?4 AND MODTIME < ?5", users_.visible(span))
                .toInt();
    }
    nearest.time.isValid() ? nearestTime.set(StoredForm::moment(nearest.time)) : nearestTime.clear();
    nearestCount.set(nearest.count);
}

ReviewPlan::Nearest ReviewPlan::nearest()
{
    return {StoredForm::dateFromTime(nearestTime()), nearestCount()};
}
