/*
 * Joins names, types and values into pieces of SQL text; running the statement is left to the
 * caller.
 */
#include "bookslegacy/db/DBSQL.h"

#include <cmath>

// The key is found by exact text, so it must be quoted, or not, just as the field names are.
QString DBFWSQL::fieldStringOfFields(const DBFWTableBasic::Fields& fields, const QString& primaryKey)
{
    QStringList definitions;
    for (const auto& [name, type] : fields) {
        definitions.append(name + ' ' + DBFWDataConvertor::dataTypeStringFromDataTypeNumber(type) +
                           (name == primaryKey ? " primary key" : ""));
    }
    return definitions.join(", ");
}

QString DBSQL::orderStringByFieldNames(const QList<std::pair<QString, Order>>& names)
{
    QStringList terms;
    for (const auto& [name, order] : names)
        terms.append(name + (order == Order::Ascending ? " asc" : " desc"));
    return terms.isEmpty() ? QString() : "order by " + terms.join(',');
}

QString DBSQL::valueStringFromValues(const QVariantList& values)
{
    QStringList literals;
    for (const QVariant& value : values) {
        // A value of a type not named here adds nothing, not even a "null", so the list can be
        // shorter than `values` and later literals move forward. A true becomes 1.
        switch (value.typeId()) {
        case QMetaType::QString: literals.append(valueStringOfString(value.toString())); break;
        case QMetaType::Bool:
        case QMetaType::Int:
        case QMetaType::UInt:
        case QMetaType::LongLong: literals.append(QString::number(value.toLongLong())); break;
        case QMetaType::Float:
        case QMetaType::Double:
            // Whole numbers lose their decimals, and others are cut to six: 0.0000001 is written
            // as 0.000000.
            if (const double number = value.toDouble(); std::isfinite(number))
                literals.append(QString::number(number, 'f', number == std::trunc(number) ? 0 : 6));
            break;
        }
    }
    return literals.join(", ");
}

// A doubled quote stands for one inside an SQL text, so the literal ends only at the last quote
// added here.
QString DBSQL::valueStringOfString(QString text)
{
    return '\'' + text.replace('\'', "''") + '\'';
}
