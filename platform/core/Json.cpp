#include "core/Json.h"

#include <QJsonDocument>
#include <QLocale>
#include <QRegularExpression>

#include <algorithm>

namespace {

QJsonValue cut(const QJsonValue& value, const Json::Limits& limits)
{
    if (value.isArray()) {
        const QJsonArray all = value.toArray();
        QJsonArray kept;
        for (auto each = all.begin(); each != all.end() && kept.size() < limits.elements; ++each)
            kept.append(cut(*each, limits));
        return kept;
    }
    if (value.isObject()) {
        const QJsonObject all = value.toObject();
        QJsonObject kept;
        for (auto each = all.begin(); each != all.end() && kept.size() < limits.elements; ++each)
            kept.insert(each.key(), cut(each.value(), limits));
        return kept;
    }
    const QString text = value.toString();
    return text.size() > limits.letters ? text.first(limits.letters - text[limits.letters].isLowSurrogate()) : value;
}

} // namespace

QJsonValue Json::parse(const QByteArray& utf8)
{
    const auto document = QJsonDocument::fromJson(utf8);
    if (document.isObject())
        return document.object();
    return document.isArray() ? QJsonValue(document.array()) : QJsonValue(QJsonValue::Undefined);
}

QJsonValue Json::parseWithin(const QByteArray& utf8, const Limits& limits)
{
    return cut(parse(utf8), limits);
}

QString Json::write(const QJsonValue& value)
{
    const QByteArray wrapped = QJsonDocument(QJsonArray{value}).toJson(QJsonDocument::Compact);
    return QString::fromUtf8(wrapped.sliced(1).chopped(1));
}

QString Json::text(const QJsonValue& value)
{
    if (value.isBool() || (value.isDouble() && double(value.toInteger()) == value.toDouble()))
        return QString::number(integer(value));
    if (value.isDouble())
        return QString::number(value.toDouble(), 'f', QLocale::FloatingPointShortest);
    return value.toString();
}

double Json::number(const QJsonValue& value)
{
    static const QRegularExpression leading(R"(^\s*([-+]?(\d+\.?\d*|\.\d+)([eE][-+]?\d+)?))");
    if (value.isString())
        return leading.match(value.toString()).captured(1).toDouble();
    return value.isBool() ? double(value.toBool()) : value.toDouble();
}

qint64 Json::integer(const QJsonValue& value)
{
    // Ids may have more digits than a double holds.
    if (const qint64 exact = value.isString() ? value.toString().toLongLong() : value.toInteger())
        return exact;
    constexpr double kLimit = 9e18;
    return qint64(std::clamp(number(value), -kLimit, kLimit));
}

bool Json::flag(const QJsonValue& value)
{
    const QString word = value.toString().trimmed().toLower();
    return word == "true" || word == "yes" || number(value) != 0;
}

QJsonArray Json::list(const QJsonValue& value)
{
    if (value.isNull() || value.isUndefined())
        return {};
    return value.isArray() ? value.toArray() : QJsonArray{value};
}
