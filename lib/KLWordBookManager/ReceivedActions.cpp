/*
 * Folds the answers of the server into one pending action a word. file lets later answers win, and
 * supersede lays the changes accepted from this device over them; both complete an addition
 * through mergeAction, so what only the earlier action names survives. The byte count grows with
 * each filed action and does not shrink when one is replaced or dropped.
 */
#include "KLWordBookManager/ReceivedActions.h"

namespace {

/// Room for some 150,000 ordinary words.
constexpr qint64 kMostBytes = 128 << 20;

qint64 bytesOf(const KLSyncAction& action)
{
    constexpr qint64 kBookkeeping = 300;
    qint64 letters = action.word.size();
    for (const auto& text : {action.item.phonetic, action.item.definition, action.item.tags, action.item.timeStamp,
                             action.remItem.progress, action.remItem.remTimestamp})
        letters += text ? text->size() : 0;
    return qint64(sizeof action + letters * sizeof(QChar)) + kBookkeeping;
}

/// The later addition, completed by what only the earlier action names.
KLSyncAction mergeAction(const KLSyncAction& earlier, KLSyncAction later)
{
    // An empty but set field counts as named and is kept; only an unset one is filled in.
    const auto complete = [](auto& field, const auto& fallback) {
        if (!field)
            field = fallback;
    };
    complete(later.item.phonetic, earlier.item.phonetic);
    complete(later.item.definition, earlier.item.definition);
    complete(later.item.tags, earlier.item.tags);
    complete(later.item.time, earlier.item.time);
    complete(later.item.timeStamp, earlier.item.timeStamp);
    complete(later.remItem.progress, earlier.remItem.progress);
    complete(later.remItem.remModTime, earlier.remItem.remModTime);
    complete(later.remItem.remTimestamp, earlier.remItem.remTimestamp);
    return later;
}

} // namespace

void ReceivedActions::file(const SyncActions& answer)
{
    // Starts afresh with each answer: add and delete in one answer end as an addition in either
    // order, while a deletion in a later answer replaces the addition.
    QSet<QString> added;
    for (const KLSyncAction& action : answer) {
        // Counted before any check, so repeated and empty words use up the limit too.
        bytes_ += bytesOf(action);
        if (action.word.isEmpty())
            continue;
        if (action.isAdd) {
            actions_[action.word] = mergeAction(actions_.value(action.word), action);
            added.insert(action.word);
        } else if (!added.contains(action.word)) {
            actions_[action.word] = action;
        }
    }
}

bool ReceivedActions::isOverfull() const
{
    return bytes_ > kMostBytes;
}

void ReceivedActions::supersede(const SyncActions& sent)
{
    // Words that the server has not mentioned are skipped, because there is nothing pending to
    // correct. A sent deletion drops the pending action, which could otherwise write the word
    // back.
    for (KLSyncAction change : sent) {
        const auto received = actions_.find(change.word);
        if (received == actions_.end())
            continue;
        // Tags are made on the server only.
        change.item.tags.reset();
        // A review record alone does not bring a deleted word back.
        if (!change.isAdd)
            actions_.erase(received);
        else if (received->isAdd || change.withWordInfo())
            *received = mergeAction(*received, change);
    }
}
