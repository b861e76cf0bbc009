#pragma once

#include "core/Lifetime.h"

#include <QString>
#include <QVariantMap>

struct Notification {
    QString name;
    QVariantMap userInfo;
};

/// Broadcasts by name. Observers are added, removed and called on the main thread, in the order in which they came.
namespace NotificationCenter {

/// Until the owner ends. Every call adds an observer, so that a class and its base may each have their own.
void observe(Owner owner, const QString& name, std::function<void(const Notification&)> handler);
void observe(Owner owner, const QString& name, std::function<void()> handler);

/// Delivered inside the call on the main thread, and queued from any other.
void post(const QString& name, const QVariantMap& userInfo = {});

} // namespace NotificationCenter
