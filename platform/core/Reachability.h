#pragma once

#include <QString>

/// Whether there is a way out to the servers. Usable on any thread.
namespace Reachability {

/// A wired connection counts as Wi-Fi.
enum class Status { None, WiFi, Cellular };

inline const QString kChanged = QStringLiteral("kNetworkReachabilityChangedNotification");

Status status();

inline bool isConnected()
{
    return status() != Status::None;
}

inline bool isWiFi()
{
    return status() == Status::WiFi;
}

/// Follows the system's connections from now on, posting kChanged. Main thread.
void startMonitoring();

/// A server on this machine can be reached whatever the connections are.
void setServerIsLocal(bool local);

/// Overrides everything else, for tests. Under Status::None every request fails as offline.
void force(Status status);
bool isForcedOffline();

} // namespace Reachability
