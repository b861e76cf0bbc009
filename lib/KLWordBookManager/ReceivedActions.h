#pragma once

#include "KLWordBookManager/KLSyncAction.h"

#include <QMap>

/// What the server has said about one account and has not been written yet: one action a word.
class ReceivedActions {
public:
    /// Takes in the actions of one answer, which hold over those of earlier answers. Within an answer their order says
    /// nothing, so a word that is both added and deleted there is kept.
    void file(const SyncActions& answer);

    /// The server has accepted `sent`, which is therefore newer than anything that it said about those words before.
    void supersede(const SyncActions& sent);

    SyncActions actions() const { return actions_.values(); }
    /// More has been filed than any wordbook holds.
    bool isOverfull() const;

private:
    QMap<QString, KLSyncAction> actions_;
    /// Roughly the memory of all that was filed.
    qint64 bytes_ = 0;
};
