#pragma once

#include <QJsonObject>

enum class EventType { Action, Show, BookInner, Other };

/// One usage event: its name under its category, the local time at which it was made, and extra keys.
class ClientEvent {
public:
    /// An event that is not cachable cannot wait for a batch: it is sent at once or not at all.
    ClientEvent(EventType type, const QString& name, bool isCachable = true);

    bool isCachable() const { return isCachable_; }

    /// A null text (`{}`, unlike "") is an absent value, which removes the key. Very long texts are cut.
    ClientEvent& addExtraInfo(const QString& key, const QString& text);
    ClientEvent& addExtraInfo(const QString& key, qint64 number);

    /// What is uploaded.
    const QJsonObject& content() const { return content_; }
    /// Its name and time as the fields of a query, without the extra keys.
    QString toParam() const;

private:
    QString category_;
    bool isCachable_;
    QJsonObject content_;
};
