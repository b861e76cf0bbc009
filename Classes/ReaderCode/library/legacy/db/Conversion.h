#pragma once

#include "util/Md5.h"

#include <QVariantMap>

/// Values as texts for keys and rows, the same in every locale. Nothing calls them yet: they are the forms in which
/// older book libraries stored them.
namespace Conversion {

/// Unlike DBElementGenerator's key, which the tables use, it tells ("a", "bc") from ("ab", "c").
inline QString stringFromPKElements(const QStringList& elements)
{
    return elements.isEmpty() ? QString("") : Md5::encode('+' + elements.join('+'));
}

inline QString stringFromInt(int number)
{
    return QString::number(number);
}

inline QString stringFromLongLong(qint64 number)
{
    return QString::number(number);
}

/// With six decimals.
inline QString stringFromDouble(double number)
{
    return QString::number(number, 'f', 6);
}

inline QString stringFromFloat(float number)
{
    return stringFromDouble(number);
}

/// From UTF-8; a null text for a null pointer.
inline QString stringFromSqlText(const unsigned char* text)
{
    return QString::fromUtf8(reinterpret_cast<const char*>(text));
}

inline QString stringFromXmlChar(const unsigned char* text)
{
    return stringFromSqlText(text);
}

/// An invalid value or a null key leaves the record as it is.
inline void setDBObject(QVariantMap& record, const QVariant& value, const QString& key)
{
    if (value.isValid() && !key.isNull())
        record.insert(key, value);
}

} // namespace Conversion
