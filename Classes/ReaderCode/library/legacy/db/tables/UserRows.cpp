/*
 * Ties the operations on a table to one user: conditions pass through own(), which adds the user's
 * name, before they reach the table. Rows written by copy() and upgrade() do not get that name
 * added, since they bring a user of their own.
 */
#include "bookslegacy/db/tables/UserRows.h"

UserRows::Values UserRows::own(Values values) const
{
    values.insert("username", db_.user());
    return values;
}

std::vector<Database::Row> UserRows::select(const QString& columns, const Values& condition, const QString& order) const
{
    return table_.selectRecords(columns, own(condition), order);
}

QVariant UserRows::value(const QString& column, const Values& condition) const
{
    const auto rows = select(column, condition);
    return rows.empty() ? QVariant() : rows.front()[0];
}

bool UserRows::update(const Values& changes, const Values& condition)
{
    // The look for a match and the write share a transaction, so both see the same rows.
    return db_.transaction([&] { return !exists(condition) || table_.updateRecords(changes, own(condition)); });
}

bool UserRows::copy(const Values& condition, const Values& changes, const std::function<bool(const Row&)>& skip)
{
    const auto copyRow = [&](const Row& row) {
        Values record;
        for (const DBFWTable::Field& field : table_.fields())
            record.insert(field.name, changes.value(field.name, row[field.name]));
        return (skip && skip(row)) || table_.insertRecord(record);
    };
    // The source rows are all read before the first insert, so new rows are not copied in turn. A
    // skipped row counts as success.
    return db_.transaction([&] { return forEach(select("*", condition), copyRow); });
}

bool UserRows::upgrade(Database& old, const QString& oldTable, const std::function<Values(const Row&)>& convert,
                       const QString& query)
{
    const auto columns = old.tryQuery("select name from pragma_table_info(?)", {oldTable});
    // No answer means that the query failed. An answer without columns means that the table does
    // not exist, which is a success.
    if (!columns || columns->empty())
        return columns.has_value();
    const auto rows = old.tryQuery(query.isEmpty() ? "select * from " + oldTable : query);
    return rows && forEach(*rows, [&](const Row& row) { return table_.insertRecord(convert(row)); });
}

bool BookRowsOfUser::updateBookId(const QString& bookId, const QString& newId)
{
    return copy(ofBook(bookId), ofBook(newId));
}

bool BookRowsOfUser::copyBookFromUser(const QString& toUser, const QStringList& notCopyIds)
{
    return copy({}, {{"username", toUser}}, [&](const Row& row) { return notCopyIds.contains(row.text("book_id")); });
}

bool BookRowsOfUser::copyBook(const QString& bookId, const QString& toUser)
{
    return copy(ofBook(bookId), {{"username", toUser}});
}

UserRows::Values BookRowsOfUser::ofCopy(const QString& bookId, CatalogType type, Values more)
{
    more.insert({{"book_id", bookId}, {"preview_status", int(type)}});
    return more;
}
