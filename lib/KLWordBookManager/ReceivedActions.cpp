#include "KLWordBookManager/ReceivedActions.h"

namespace {

/// The later addition, completed by what only the earlier action names.
KLSyncAction mergeAction(const KLSyncAction& earlier, KLSyncAction later)
{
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
    QSet<QString> added;
    for (const KLSyncAction& action : answer) {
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

void ReceivedActions::supersede(const SyncActions& sent)
{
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
