/*
 * A plain value that is filled from one entry of a reply and keeps no link to its JSON.
 */
#pragma once

#include <QDateTime>
#include <QJsonValue>

/// One publication of a verified account.
struct BSPublish {
    static BSPublish parseDictionary(const QJsonValue& json);

    QString publishId;
    QString podcastId;
    QString title;
    QString brief;
    QString thumbnail;
    QString href;
    QString type;
    QDateTime date;
};
