/*
 * Prints Qt's values in their QDebug form. The operator is confined to the listed types, so it
 * does not compete with the stream operators of others.
 */
#pragma once

#include <QDebug>
#include <QJsonArray>
#include <QJsonObject>
#include <QUrl>

#include <ostream>

// Lets failed expectations show Qt's values as text, not as bytes.

template <class T>
    requires std::same_as<T, QString> || std::same_as<T, QByteArray> || std::same_as<T, QUrl> ||
             std::same_as<T, QVariant> || std::same_as<T, QJsonValue> || std::same_as<T, QJsonObject> ||
             std::same_as<T, QJsonArray> || std::same_as<T, QDateTime>
std::ostream& operator<<(std::ostream& out, const T& value)
{
    return out << QDebug::toString(value).toStdString();
}

// Without this, gtest would take the string for a container and list its characters one by one.
inline void PrintTo(const QString& text, std::ostream* out)
{
    *out << text;
}

inline void PrintTo(const QByteArray& bytes, std::ostream* out)
{
    *out << bytes;
}
