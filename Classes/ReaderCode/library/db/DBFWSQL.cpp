/*
 * Assembles lists of column names and bound-value marks for SQL statements, and digests
 * identifying values into a primary key.
 */
#include "books/db/DBFWSQL.h"

#include "util/Md5.h"

QString DBFWSQL::fieldStringOfFieldNames(const QStringList& names)
{
    return names.join(", ");
}

QString DBFWSQL::fieldAndUndefinedValueStringOfFieldNames(const QStringList& names, const QString& separator)
{
    // An empty list is handled apart, as it would otherwise leave a lone " = ?".
    return names.isEmpty() ? QString() : names.join(" = ?" + separator) + " = ?";
}

QString DBFWSQL::undefinedValueStringWithCount(qsizetype count)
{
    return QStringList(std::max<qsizetype>(count, 0), "?").join(", ");
}

QString DBElementGenerator::stringFromPKElements(const QStringList& elements)
{
    return Md5::encode(elements.join(QString()));
}
