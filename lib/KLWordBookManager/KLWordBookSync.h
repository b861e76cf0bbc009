#pragma once

#include "KLWordBookManager/KLSyncAction.h"
#include "KLWordBookManager/KLWordBookSyncDelegate.h"
#include "core/Lifetime.h"

#include <QUrl>

#include <variant>

/// What the wordbook service said to a request that it did not refuse.
struct SyncAnswer {
    enum class Next {
        Finish,
        /// It has more changes to tell.
        Again,
        /// It has not taken the commit, and will once this device has caught up.
        UpdateFirst,
    };

    Next next = Next::Finish;
    SyncActions actions;
    std::optional<SyncTimestamps> timestamps;
};

/// The wire format of the wordbook service: one request, one answer.
namespace KLWordBookSync {

using Outcome = std::variant<SyncAnswer, SyncError>;

/// Commits `changes`, or with none only asks what has happened since `timestamps`. The login cookies say for whom.
/// Callable from any thread; `done` comes on the main thread.
void send(Owner owner, const QUrl& url, const SyncActions& changes, const SyncTimestamps& timestamps,
          std::function<void(const Outcome&)> done);

/// Any text as the content of an element.
QString cdata(QString text);
QString formatXml(const SyncActions& changes, const SyncTimestamps& timestamps, const QDateTime& now);
QByteArray formBody(const QString& xml);
Outcome readAnswer(const QByteArray& xml, const QDateTime& now);

} // namespace KLWordBookSync
