/*
 * Starts the sync at once if there are no words to merge; otherwise an alert asks, and either
 * answer starts it, with merging only if the words are to be kept.
 */
#include "account/FirstSync.h"

#include "KLWordBookManager/KLWordBook.h"
#include "ui/screens/Alert.h"

void firstSync()
{
    const auto sync = [](bool merge) { return [merge] { KLWordBook::sharedInstance().startSync(merge); }; };
    KLWordBook::sharedInstance().hasWordsToMerge(Owner::app(), [sync](bool hasWords) {
        if (!hasWords)
            return sync(false)();
        Alert::show(Owner::app(), "同步单词本", "本机有另一个账号的单词，要保留到当前账号吗？",
                    {{"不保留", Choice::Role::Cancel, sync(false)}, {"保留", Choice::Role::Normal, sync(true)}});
    });
}
