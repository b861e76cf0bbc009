#pragma once

#include "KLWordBookManager/KLWordBookDb.h"

/// One account's side of a sync in the wordbook's file. A change that the server has not accepted is never overwritten
/// or forgotten here, so a run can be cut off at any step and simply be made again.
class SyncStore {
public:
    SyncStore(std::shared_ptr<KLWordBookDb> store, QString account);

    /// Where the next request takes up the server's history.
    SyncTimestamps resumePoint() const;

    /// The unsent changes, additions first. From now on the server may know of them.
    std::optional<SyncActions> offerChanges() const;

    /// Marks as in step those of `sent` that have not changed again since.
    bool clearChangedWords(const SyncActions& sent) const;

    /// Writes what the server sent, then the timestamps that say so.
    bool commitSyncingActionList(const SyncActions& received, const SyncTimestamps& timestamps) const;

private:
    SyncActions unsentChanges() const;
    void commit(const KLSyncAction& action) const;
    void writeWord(const QString& stored, const KLWordBookItem& item) const;
    void writeTags(const QString& stored, const QString& tags) const;
    void writeReview(const QString& stored, const KLWordBookRemItem& record) const;
    void erase(const QString& stored) const;

    const std::shared_ptr<KLWordBookDb> store_;
    Database& database_;
    const QString account_;
};
