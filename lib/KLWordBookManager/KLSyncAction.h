#pragma once

#include <QDateTime>
#include <QString>

#include <optional>

/// The details of a word as they travel. What an answer did not name is absent, which is not the same as empty.
struct KLWordBookItem {
    std::optional<QString> phonetic;
    std::optional<QString> definition;
    /// Each tag preceded by ";".
    std::optional<QString> tags;
    /// When the word was added.
    std::optional<QDateTime> time;
    std::optional<QString> timeStamp;

    bool operator==(const KLWordBookItem&) const = default;
};

/// The review record of a word as it travels.
struct KLWordBookRemItem {
    std::optional<QString> progress;
    /// When the stage last changed.
    std::optional<QDateTime> remModTime;
    std::optional<QString> remTimestamp;

    bool operator==(const KLWordBookRemItem&) const = default;
};

/// One change of one word, on its way to the server or from it.
struct KLSyncAction {
    QString word;
    bool isAdd = true;
    KLWordBookItem item;
    KLWordBookRemItem remItem;

    bool withWordInfo() const { return isAdd && item.time; }
    bool withRemInfo() const { return isAdd && remItem.progress; }

    bool operator==(const KLSyncAction&) const = default;
};

using SyncActions = QList<KLSyncAction>;

/// How far an account has got in the server's history of words and of reviews. Opaque; "0" before the first sync.
struct SyncTimestamps {
    QString word;
    QString rem;

    bool operator==(const SyncTimestamps&) const = default;
};
