#pragma once

#include <QJsonArray>
#include <QJsonObject>

/// Lenient reading of what servers send, where a number may come as a text and a text as a number.
namespace Json {

/// An object or array; undefined when the text is neither. `Json::parse(body).toObject()` is empty for a bad body.
QJsonValue parse(const QByteArray& utf8);

struct Limits {
    /// Of each array and object.
    qsizetype elements = 1000;
    /// Of each text.
    qsizetype letters = 256 << 10;
};

/// For an answer that becomes rows and views: whatever goes beyond the limits, at any depth, is cut off.
QJsonValue parseWithin(const QByteArray& utf8, const Limits& limits = {});

/// Compact JSON of any value, which is also a safe literal in a script.
QString write(const QJsonValue& value);

/// A text as it is, a number in decimals, a bool as "1" or "0"; empty for anything else.
QString text(const QJsonValue& value);

/// A number, a bool, or the number that a text begins with; otherwise 0.
double number(const QJsonValue& value);
qint64 integer(const QJsonValue& value);

/// True, a number other than 0, or a text that says so ("1", "true", "YES").
bool flag(const QJsonValue& value);

/// An array as it is, nothing as an empty array, and any other value as an array of one.
QJsonArray list(const QJsonValue& value);

} // namespace Json
