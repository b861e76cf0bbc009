#pragma once

#include <QJsonValue>
#include <QList>
#include <QString>

/// A category of the store, or a page of its banner.
struct Category {
    /// The first `most` of a reply's list; nothing when the reply has no such list.
    static std::optional<QList<Category>> listFrom(const QJsonValue& result, qsizetype most);

    QString id;
    QString name;
    QString description;
    QString picture;
    /// Of a banner's page that leads to the web.
    QString link;
};
