/*
 * Escapes and unescapes text for addresses and forms. The encoders differ only in the characters
 * they spare, and both decoders share one strict check that refuses damaged input.
 */
#include "core/Percent.h"

#include <QRegularExpression>
#include <QStringDecoder>
#include <QUrl>

QString Percent::encode(const QString& text)
{
    return QString::fromLatin1(QUrl::toPercentEncoding(text));
}

QString Percent::encodeLoosely(const QString& text)
{
    return QString::fromLatin1(QUrl::toPercentEncoding(text, "&=+/?:;,@$!*'()"));
}

QString Percent::encodeForm(const QString& text)
{
    // The blank is spared first and then replaced. A real plus is already %2B by then, so "a b+c"
    // becomes "a+b%2Bc".
    return QString::fromLatin1(QUrl::toPercentEncoding(text, "!*'() ").replace(' ', '+'));
}

std::optional<QString> Percent::decode(const QString& text)
{
    static const QRegularExpression brokenEscape("%(?![0-9A-Fa-f]{2})");
    if (text.contains(brokenEscape))
        return std::nullopt;
    // Stateless makes a sequence cut off at the end an error, so "%C3" alone is refused.
    QStringDecoder utf8(QStringDecoder::Utf8, QStringDecoder::Flag::Stateless);
    const QString decoded = utf8(QByteArray::fromPercentEncoding(text.toUtf8()));
    return utf8.hasError() ? std::nullopt : std::optional(decoded);
}

std::optional<QString> Percent::decodeForm(const QString& text)
{
    // The plus must go first, or a decoded %2B would turn into a blank too.
    return decode(QString(text).replace('+', ' '));
}

QString Percent::query(const Fields& fields)
{
    QStringList parts;
    for (const auto& [name, value] : fields)
        parts.append(encode(name) + '=' + encode(value));
    return parts.join('&');
}

Percent::Fields Percent::parseQuery(const QString& query)
{
    Fields fields;
    for (const QString& part : query.split('&', Qt::SkipEmptyParts)) {
        const auto name = decodeForm(part.section('=', 0, 0));
        // Takes all that follows the first "=", so "a=b=c" gives the value "b=c" and a bare "a" an
        // empty one.
        const auto value = decodeForm(part.section('=', 1));
        if (name && value)
            fields.append({*name, *value});
    }
    return fields;
}
