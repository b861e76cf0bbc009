#pragma once

#include "bookslegacy/db/DBFWTableBasic.h"

// Pieces of SQL text that hold types or values. Names go into them as they are, so they must be the program's own.
// Nothing calls them yet: they serve DBFWTableBasic, and scripts for older book libraries.

namespace DBFWSQL {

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
