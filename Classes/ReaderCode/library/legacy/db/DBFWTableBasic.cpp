/*
 * Turns changes to a table's shape into SQL text and runs them. Writing statements pass through
 * exeSql(), which logs the ones that fail, and work that takes several statements runs in one
 * transaction whose callback answers false at the first failure. mappingFieldsFromFields() reads
 * the stored columns first, then leaves the table, adds columns or hands over to rebuild(). Column
 * types are compared by their SQL names, since both kinds of integer share one.
 */
#include "bookslegacy/db/DBFWTableBasic.h"

#include "bookslegacy/db/DBFWLog.h"
#include "bookslegacy/db/DBSQL.h"
#include "core/Clock.h"

namespace {

using Field = DBFWTableBasic::Field;
using Fields = DBFWTableBasic::Fields;

/// The first row of a name, or of a type, counts.
constexpr std::pair<const char*, DBFWDataType> kTypeNames[] = {
    {"integer", DBFWDataType::LongLong}, {"integer", DBFWDataType::Int},  {"double", DBFWDataType::Double},
    {"real", DBFWDataType::Double},      {"float", DBFWDataType::Double}, {"text", DBFWDataType::Text},
    {"blob", DBFWDataType::Blob},        {"none", DBFWDataType::Null},
};

// Doubles inner quotes so that a name cannot end early: a"b becomes "a""b".
QString quoted(QString name)
{
    return '"' + name.replace('"', "\"\"") + '"';
}

// A type without a row in kTypeNames, such as Unknown, gives an empty text, so the column is
// declared by its name alone.
QString definition(const Field& field)
{
    return quoted(field.name) + ' ' + DBFWDataConvertor::dataTypeStringFromDataTypeNumber(field.type);
}

QStringList namesOf(const Fields& fields)
{
    QStringList names;
    for (const Field& field : fields)
        names.append(field.name);
    return names;
}

/// As SQL names it; nothing when there is no such column.
std::optional<QString> typeOf(const Fields& fields, const QString& name)
{
    const auto found = std::ranges::find(fields, name, &Field::name);
    if (found == fields.end())
        return std::nullopt;
    // Comparing these names instead of the enum lets a column declared as Int match a stored one,
    // which reads back as LongLong: both are "integer".
    return DBFWDataConvertor::dataTypeStringFromDataTypeNumber(found->type);
}

} // namespace

QString DBFWDataConvertor::dataTypeStringFromDataTypeNumber(DBFWDataType type)
{
    // Double has three rows, and the search stops at "double", so "real" and "float" are
    // understood when read but not written.
    const auto found = std::ranges::find_if(kTypeNames, [&](const auto& row) { return row.second == type; });
    return found == std::end(kTypeNames) ? QString() : found->first;
}

DBFWDataType DBFWDataConvertor::dataTypeNumberFromDataTypeString(const QString& name)
{
    // SQLite reports the common types in capitals, however they were declared.
    const QString wanted = name.startsWith("in", Qt::CaseInsensitive) ? "integer" : name.toLower();
    // "INT" and "INTEGER" both arrive here as "integer" and take the first row, LongLong. A name
    // outside the list, such as "varchar", gives Unknown.
    const auto found = std::ranges::find_if(kTypeNames, [&](const auto& row) { return row.first == wanted; });
    return found == std::end(kTypeNames) ? DBFWDataType::Unknown : found->second;
}

bool DBFWTableBasic::exeSql(const QString& sql)
{
    const bool done = database_.execute(sql);
    if (!done)
        DBFWLog::log("dbfw exe error: " + sql);
    return done;
}

bool DBFWTableBasic::exeTransactionSqls(const QStringList& statements)
{
    // all_of stops at the first statement that fails, and its false becomes the callback's answer.
    // An empty list counts as done.
    return database_.transaction(
        [&] { return std::ranges::all_of(statements, [this](const QString& sql) { return exeSql(sql); }); });
}

bool DBFWTableBasic::createTableWithFields(const Fields& fields, const QString& primaryKey)
{
    // The names are quoted in a copy, and the key in the same way, because fieldStringOfFields()
    // finds the key by comparing texts. If only one side were quoted, no column would become the
    // primary key.
    Fields columns = fields;
    for (Field& column : columns)
        column.name = quoted(column.name);
    // Without columns this fails before any SQL is run, as SQLite accepts no empty column list.
    return !columns.isEmpty() && exeSql("create table if not exists " + quoted(tableName_) + '(' +
                                        DBFWSQL::fieldStringOfFields(columns, quoted(primaryKey)) + ')');
}

Fields DBFWTableBasic::selectAllFields() const
{
    Fields fields;
    // The table's name is bound as a value here, so it must not go through quoted().
    for (const Database::Row& row : database_.query("select name, type from pragma_table_info(?)", {tableName_}))
        fields.append({row.text(0), DBFWDataConvertor::dataTypeNumberFromDataTypeString(row.text(1))});
    return fields;
}

bool DBFWTableBasic::addFields(const Fields& fields)
{
    const auto add = [this](const Field& field) {
        return exeSql("alter table " + quoted(tableName_) + " add " + definition(field));
    };
    // SQLite adds one column per statement, so the transaction is what holds several together.
    // mappingFieldsFromFields() is already inside a transaction when it calls this.
    return fields.isEmpty() || database_.transaction([&] { return std::ranges::all_of(fields, add); });
}

// Both names are arguments, and tableName_ stays as it was. rebuild() relies on that: after moving
// the old table away it creates a new one under tableName_.
bool DBFWTableBasic::renameTableFromName(const QString& from, const QString& to)
{
    return exeSql("alter table " + quoted(from) + " rename to " + quoted(to));
}

bool DBFWTableBasic::clearTable()
{
    return exeSql("delete from " + quoted(tableName_));
}

// There is no "if exists", so dropping a table that is not there fails and is logged.
bool DBFWTableBasic::dropTable()
{
    return exeSql("drop table " + quoted(tableName_));
}

bool DBFWTableBasic::mappingFieldsFromFields(const QStringList& from, const Fields& to, const QString& primaryKey,
                                             const QStringList& renames, const QStringList& order)
{
    // from[i] and renames[i] belong together, so lists of different length cannot be paired.
    if (from.isEmpty() || to.isEmpty() || from.size() != renames.size())
        return false;
    return database_.transaction([&] {
        const Fields stored = selectAllFields();
        // The order of columns does not matter here, but their types do. Stored integers read back
        // as LongLong, so a `to` that declares Int does not match and goes on to the steps below.
        if (std::ranges::is_permutation(stored, to))
            return true;

        Fields columns = to;
        // This short way needs `from` to list the stored columns completely and in their stored
        // order. Columns already there keep their type, even if `to` gives another: with a and b
        // stored and a, b and c wanted, only c is added.
        if (from == renames && from == namesOf(stored)) {
            columns.removeIf([&](const Field& field) { return from.contains(field.name); });
            return addFields(columns);
        }

        // A column that `order` does not name has the index -1, which is the largest without a sign.
        std::ranges::stable_sort(columns, {}, [&](const Field& field) { return size_t(order.indexOf(field.name)); });
        QStringList oldNames;
        QStringList newNames;
        // A column moves only if its new name is in `to`, its old one is stored and both types
        // have the same SQL name. With a text and b integer stored, and x text and b blob wanted,
        // renaming a to x copies a into x and leaves b's values behind.
        for (qsizetype index = 0; index < from.size(); ++index) {
            if (const auto type = typeOf(to, renames[index]); type && type == typeOf(stored, from[index])) {
                oldNames.append(quoted(from[index]));
                newNames.append(quoted(renames[index]));
            }
        }
        return rebuild(columns, primaryKey, oldNames, newNames);
    });
}

bool DBFWTableBasic::rebuild(const Fields& columns, const QString& primaryKey, const QStringList& oldNames,
                             const QStringList& newNames)
{
    const QString table = quoted(tableName_);
    // The seconds in the name keep it apart from the table's own and from those of rebuilds at
    // other times.
    const QString temporary = tableName_ + "dbfw_temp_" + QString::number(qint32(Clock::milliseconds() / 1000));
    // The order matters. The old table must give up its name first, or "create table if not
    // exists" would find it and do nothing, and it may be dropped only after its rows are copied.
    // With no column to copy the insert is skipped, as its column list would be empty, and the new
    // table starts without rows. The caller's transaction covers all the steps.
    return renameTableFromName(tableName_, temporary) && createTableWithFields(columns, primaryKey) &&
           (oldNames.isEmpty() || exeSql("insert into " + table + '(' + newNames.join(", ") + ") select " +
                                         oldNames.join(", ") + " from " + quoted(temporary))) &&
           DBFWTableBasic(database_, temporary).dropTable();
}
