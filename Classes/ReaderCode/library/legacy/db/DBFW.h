#pragma once

#include "bookslegacy/db/DBFWTableBasic.h"

/// A file whose tables are declared as they are needed, or not known at all, as in one of an earlier layout. It must
/// outlive the tables that it hands out.
///
/// Nothing calls it yet: it opens the book libraries of the first layout, which the classes in tables/ convert.
class DBFW : public Database {
public:
    explicit DBFW(QString path, QString title = {}) : Database(std::move(path), std::move(title), Prepare()) {}

    /// One that is there already.
    DBFWTableBasic createDBTableWithName(const QString& name) { return {*this, name}; }
    /// Nothing when it is not there and cannot be made.
    std::optional<DBFWTableBasic> createDBTableWithName(const QString& name, const DBFWTableBasic::Fields& fields,
                                                        const QString& primaryKey)
    {
        DBFWTableBasic table = createDBTableWithName(name);
        return table.createTableWithFields(fields, primaryKey) ? std::optional(table) : std::nullopt;
    }
};
