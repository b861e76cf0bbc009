#pragma once

#include <QString>

enum class SyncError {
    NotConfigured = -1,
    /// The account changed while the run was under way.
    Abandoned = -2,
    /// What the server sent could not be written on this device.
    Store = -3,
    LoginNeeded = -1000,
    Xml = -1001,
    Connection = -1002,
    Server = -1003,
    ServerFull = -1004,
};

/// Follows one sync run, on the main thread. The run has left the syncing state when its end is reported.
class KLWordBookSyncDelegate {
public:
    static constexpr int kComplete = 1000;

    virtual ~KLWordBookSyncDelegate() = default;

    virtual void wordBookSyncStart() {}
    /// From 0 to `complete`. It goes down only when the run has failed.
    virtual void wordBookSyncProcessing(int progress) {}
    virtual void wordBookSyncSecuss() {}
    virtual void wordBookSyncFailed(SyncError error) {}
};

/// The same news as broadcasts, for every run whoever started it.
namespace WordBookNotification {
inline const QString kSyncStart = QStringLiteral("wb_notification_sync_start");
inline const QString kSyncDone = QStringLiteral("wb_notification_sync_done");
inline const QString kSyncFailed = QStringLiteral("wb_notification_sync_failed");
/// The syncing state or the progress has changed.
inline const QString kStatusChanged = QStringLiteral("kWordBookStatusChanged");
} // namespace WordBookNotification
