/*
 * Drives a sync as a chain of steps, each started from the callback of the one before: adopt
 * words, gather and commit changes, take answers until the server finishes, then write. File work
 * goes to the queue with copies of what it needs, while the members change in the callbacks on the
 * main thread. What the server sends is collected in setup_.received and reaches the file only in
 * the last step. A path that ends the run does so by calling onEnd as its last act.
 */
#include "KLWordBookManager/SyncRun.h"

namespace {

// PerRequest is a step that is added for a further request; the others are absolute marks.
enum Progress { Started = 10, Adopted = 100, Gathered = 150, Requested = 200, Received = 250, PerRequest = 20 };

/// A server that keeps asking for more requests without getting anywhere must not keep the run going for ever.
constexpr int kMostFruitlessAnswers = 10;
/// Nor must one that always has something new.
constexpr int kMostAnswers = 500;

} // namespace

SyncRun::SyncRun(Setup setup)
    : setup_(std::move(setup)), users_(setup_.accounts->users()), store_(setup_.store, users_.current)
{
    advanceTo(Started);
    adoptWords();
}

void SyncRun::adoptWords()
{
    setup_.queue.run(
        lifetime_,
        [run = Owner(lifetime_), file = setup_.store, accounts = setup_.accounts, users = users_, store = store_,
         merge = setup_.needMerge && users_.needMerge()]() -> std::optional<SyncTimestamps> {
            // The run may have been destroyed while this waited in the queue, and then no words
            // may change hands.
            if (!run.alive() || (merge && !file->carryWordsFromUser(users.previous, users.current)) ||
                !file->carryWordsFromUser("", users.current))
                return std::nullopt;
            accounts->settle(users.current);
            return store.resumePoint();
        },
        [this](std::optional<SyncTimestamps> resumePoint) {
            if (!resumePoint)
                return setup_.onEnd(SyncError::Store);
            timestamps_ = *resumePoint;
            advanceTo(Adopted);
            commitChanges();
        });
}

void SyncRun::commitChanges()
{
    setup_.queue.run(
        lifetime_, [store = store_] { return store.offerChanges(); },
        [this](std::optional<SyncActions> changes) {
            if (!changes)
                return setup_.onEnd(SyncError::Store);
            advanceTo(Gathered);
            request(*changes);
        });
}

void SyncRun::request(const SyncActions& changes)
{
    const auto done = [this, changes](const KLWordBookSync::Outcome& outcome) {
        if (const auto* answer = std::get_if<SyncAnswer>(&outcome))
            take(*answer, changes);
        else
            setup_.onEnd(std::get<SyncError>(outcome));
    };
    // Writing out a first commit of thousands of words would hold up the main thread.
    setup_.queue.post([run = Owner(lifetime_), url = setup_.url, changes, timestamps = timestamps_, done] {
        KLWordBookSync::send(run, url, changes, timestamps, done);
    });
    advanceTo(Requested);
}

void SyncRun::take(const SyncAnswer& answer, const SyncActions& changes)
{
    // Nothing of this commit counts as accepted. The run goes on with empty requests until the
    // server finishes, and then gathers and commits the changes anew.
    if (answer.next == SyncAnswer::Next::UpdateFirst) {
        needCommitAgain_ = true;
    } else if (!changes.isEmpty()) {
        accepted_ = changes;
        // Must come before file: the accepted changes hold over earlier answers, but the actions
        // of this answer hold over the changes.
        setup_.received.supersede(changes);
    }
    setup_.received.file(answer.actions);
    if (++answers_ > kMostAnswers || setup_.received.isOverfull()) {
        // Emptied because the collection outlives the run; left overfull, it would make the next
        // run fail at its first answer.
        setup_.received = {};
        return setup_.onEnd(SyncError::Server);
    }
    // New timestamps are what counts as getting further; an answer without any leaves the old ones
    // in force.
    const bool gotFurther = answer.timestamps && answer.timestamps != timestamps_;
    timestamps_ = answer.timestamps.value_or(timestamps_);

    if (answer.next == SyncAnswer::Next::Finish)
        return std::exchange(needCommitAgain_, false) ? commitChanges() : write();
    // The count is not reset by a fruitful answer, so the eleventh fruitless one ends the run even
    // if they are scattered.
    if (!gotFurther && ++fruitlessAnswers_ > kMostFruitlessAnswers)
        return setup_.onEnd(SyncError::Server);
    advanceTo(progress_ + PerRequest);
    request({});
}

void SyncRun::write()
{
    advanceTo(Received);
    setup_.queue.run(
        lifetime_,
        [store = store_, accepted = accepted_, received = std::exchange(setup_.received, {}).actions(),
         timestamps = timestamps_] {
            // The accepted changes must lose their marks first, because commit spares words and
            // review records that still wait to be sent. If either part fails, the timestamps are
            // not stored, and the next run resumes from the old ones.
            return store.clearChangedWords(accepted) && store.commitSyncingActionList(received, timestamps);
        },
        [this](bool written) { setup_.onEnd(written ? std::nullopt : std::optional(SyncError::Store)); });
}

// Progress never goes back. After three further requests it stands at 260, so the mark Received at
// 250 then reports nothing.
void SyncRun::advanceTo(int progress)
{
    progress = std::min(progress, KLWordBookSyncDelegate::kComplete);
    if (progress > progress_)
        setup_.onProgress(progress_ = progress);
}
