#pragma once

#include "KLWordBookManager/KLWordBookSync.h"
#include "KLWordBookManager/ReceivedActions.h"
#include "KLWordBookManager/SyncStore.h"
#include "core/SerialQueue.h"

/// Brings one account in step with the server. Lives on the main thread and does its writing on the wordbook's queue.
///
/// The account is fixed at the start. Destroying the run abandons it; the file is sound after any of its steps.
class SyncRun {
public:
    struct Setup {
        SerialQueue& queue;
        std::shared_ptr<KLWordBookDb> store;
        std::shared_ptr<WordBookAccounts> accounts;
        /// Outlives the run, which leaves in it what it received but could not write.
        ReceivedActions& received;
        QUrl url;
        /// Whether the previous account's words are to be kept.
        bool needMerge = false;
        std::function<void(int progress)> onProgress;
        std::function<void(std::optional<SyncError>)> onEnd;
    };

    explicit SyncRun(Setup setup);

private:
    void adoptWords();
    void commitChanges();
    void request(const SyncActions& changes);
    void take(const SyncAnswer& answer, const SyncActions& changes);
    void write();
    void advanceTo(int progress);

    const Setup setup_;
    const WordBookUsers users_;
    const SyncStore store_;
    SyncTimestamps timestamps_;
    /// The changes that the server has taken.
    SyncActions accepted_;
    bool needCommitAgain_ = false;
    int answers_ = 0;
    int fruitlessAnswers_ = 0;
    int progress_ = 0;
    Lifetime lifetime_;
};
