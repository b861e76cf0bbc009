#pragma once

#include <QJsonObject>
#include <QStringList>

/// An event that has been sent is forgotten: a test that counts on all of them lets this path fail.
inline const QString kEventUploads = "/appapi/log";

/// The names of the waiting usage events that begin with `prefix`, oldest first.
QStringList loggedEvents(const QString& prefix);
/// Those with that name, whole.
QList<QJsonObject> logged(const QString& name);
