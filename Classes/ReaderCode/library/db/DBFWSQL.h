#pragma once

#include <QStringList>

/// Pieces of SQL text for the tables' own statements. Names go into them as they are, so they must be the program's
/// own.
namespace DBFWSQL {

/// "a, b"
QString fieldStringOfFieldNames(const QStringList& names);
/// "a = ?, b = ?"
QString fieldAndUndefinedValueStringOfFieldNames(const QStringList& names, const QString& separator = ", ");
/// "?, ?"
QString undefinedValueStringWithCount(qsizetype count);

} // namespace DBFWSQL

namespace DBElementGenerator {

/// The primary key of the row that these values identify.
QString stringFromPKElements(const QStringList& elements);

} // namespace DBElementGenerator
