#pragma once

#include <QJsonObject>

enum class EventType { Action, Show, BookInner, Other };

/// One usage event: its name under its category, the local time at which it was made, and extra keys.
class ClientEvent {
public:
    ClientEvent(EventType type, const QString& name);

    /// A null text (`{}`, unlike "") is an absent value, which removes the key. Very long texts are cut.
    ClientEvent& addExtraInfo(const QString& key, const QString& text);
    ClientEvent& addExtraInfo(const QString& key, qint64 number);

    /// What is uploaded.
    const QJsonObject& content() const { return content_; }

private:
    QJsonObject content_;
};
