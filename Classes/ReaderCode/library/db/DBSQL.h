#pragma once

#include "books/db/DBFWTableBasic.h"

// Pieces of SQL text. Names go into them as they are, so they must be the program's own.

/// For the tables' own statements.
namespace DBFWSQL {

/// "a, b"
QString fieldStringOfFieldNames(const QStringList& names);
/// "a = ?, b = ?"
QString fieldAndUndefinedValueStringOfFieldNames(const QStringList& names, const QString& separator = ", ");
/// "?, ?"
QString undefinedValueStringWithCount(qsizetype count);
/// "pk text primary key, n integer"
QString fieldStringOfFields(const DBFWTableBasic::Fields& fields, const QString& primaryKey);

} // namespace DBFWSQL

/// For conditions that are written out, as in a script. Elsewhere, bind the values.
namespace DBSQL {

enum class Order { Ascending = 1, Descending = 2 };

/// "order by a asc,b desc"; empty without a name.
QString orderStringByFieldNames(const QList<std::pair<QString, Order>>& names);
/// "'it''s', 3, 2.500000". What is neither a text nor a finite number is left out.
QString valueStringFromValues(const QVariantList& values);
QString valueStringOfString(QString text);

} // namespace DBSQL

namespace DBElementGenerator {

/// The primary key of the row that these values identify.
QString stringFromPKElements(const QStringList& elements);

} // namespace DBElementGenerator
