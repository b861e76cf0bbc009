/*
 * Builds and runs the statements of one table, with the values bound instead of written out.
 * Values is a map sorted by column name, so keys() and values() come in the same order and each
 * mark meets its own value. Inserting stores the digest of the identifying columns as pk; the
 * other statements add that pk to a condition that names all of those columns.
 */
#include "books/db/DBFWTable.h"

#include "books/db/DBFWSQL.h"

namespace {

QString equations(const DBFWTable::Values& values, const QString& separator)
{
    return DBFWSQL::fieldAndUndefinedValueStringOfFieldNames(values.keys(), separator);
}

// The condition needs at least one column, since an empty one would leave a bare "where".
QString where(const DBFWTable::Values& condition)
{
    return " where " + equations(condition, " and ");
}

} // namespace

DBFWTable::DBFWTable(Database& database, QString name, QList<Field> fields, QStringList keyFields)
    : database_(database), name_(std::move(name)), fields_(std::move(fields)), keyFields_(std::move(keyFields))
{
}

bool DBFWTable::mapTable()
{
    QStringList stored;
    for (const Database::Row& row : database_.query("select name from pragma_table_info(?)", {name_}))
        stored.append(row.text(0));

    QStringList missing;
    for (const Field& field : fields_) {
        if (!stored.contains(field.name))
            missing.append(field.name + ' ' + field.type);
    }
    if (stored.isEmpty())
        return database_.execute("create table if not exists " + name_ + "(pk text primary key, " + missing.join(", ") +
                                 ')');
    return std::ranges::all_of(missing, [this](const QString& column) {
        return database_.execute("alter table " + name_ + " add " + column);
    });
}

// A column that the record leaves out is not carried over from the replaced row.
bool DBFWTable::insertRecord(Values record)
{
    record["pk"] = primaryKey(record);
    const QString columns = DBFWSQL::fieldStringOfFieldNames(record.keys());
    const QString marks = DBFWSQL::undefinedValueStringWithCount(record.size());
    return database_.execute("insert or replace into " + name_ + '(' + columns + ") values (" + marks + ')',
                             record.values());
}

bool DBFWTable::updateRecords(const Values& changes, const Values& condition)
{
    // The changes are bound first because their marks come first. The pk is not computed anew, so
    // the changes must leave identifying columns alone.
    const Values match = byKeyIfPossible(condition);
    return database_.update("update " + name_ + " set " + equations(changes, ", ") + where(match),
                            changes.values() + match.values()) > 0;
}

bool DBFWTable::deleteRecords(const Values& condition)
{
    const Values match = byKeyIfPossible(condition);
    return database_.execute("delete from " + name_ + where(match), match.values());
}

std::optional<std::vector<Database::Row>> DBFWTable::trySelectRecords(const QString& columns, const Values& condition,
                                                                      const QString& order)
{
    const Values match = byKeyIfPossible(condition);
    return database_.tryQuery("select " + columns + " from " + name_ + where(match) + " order by " + order,
                              match.values());
}

// A failed query looks like an empty result here; trySelectRecords tells the two apart.
std::vector<Database::Row> DBFWTable::selectRecords(const QString& columns, const Values& condition,
                                                    const QString& order)
{
    return trySelectRecords(columns, condition, order).value_or(std::vector<Database::Row>());
}

// Values are digested as text, and a field that the record lacks counts as empty text.
QString DBFWTable::primaryKey(const Values& record) const
{
    QStringList identity;
    for (const QString& field : keyFields_)
        identity.append(record[field].toString());
    return DBElementGenerator::stringFromPKElements(identity);
}

/// The key is the table's only index: with it, one book's row is found without reading the others.
DBFWTable::Values DBFWTable::byKeyIfPossible(const Values& condition) const
{
    // If a key field is left out, the condition stays as it is and may match several rows.
    Values match = condition;
    if (std::ranges::all_of(keyFields_, [&](const QString& field) { return condition.contains(field); }))
        match["pk"] = primaryKey(condition);
    return match;
}
