#pragma once

#include <QStringList>

/// The elements in which the older store tells the server of its changes. Texts are given as they are stored.
namespace LegacyActions {

struct Addition {
    QString word;
    QString phonetic;
    QString translation;
    QStringList tags;
    QString time;
};

QString add(const Addition& addition, const QString& timestamp);
QString remove(const QString& word, const QString& timestamp);
/// Closes a list. One without actions only asks what is new.
QString finished(const QString& actions, const QString& timestamp);

} // namespace LegacyActions
