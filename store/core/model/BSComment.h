#pragma once

#include <QDateTime>
#include <QJsonValue>

/// One comment on an item or an account.
struct BSComment {
    static BSComment parseDictionary(const QJsonValue& json);
    /// A name as strangers may see it: no mail domain, partly masked, and not too long.
    static QString encodeUserName(QString name);

    QString commentId;
    QString fromId;
    /// Masked.
    QString userName;
    QString content;
    QDateTime date;
    int score = 0;
};
