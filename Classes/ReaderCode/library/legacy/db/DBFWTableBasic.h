#pragma once

#include "core/Database.h"

/// The numbers are those by which tables declare their columns.
enum class DBFWDataType { Unknown = -1, Int = 1, LongLong = 2, Double = 3, Text = 4, Blob = 6, Null = 10 };

namespace DBFWDataConvertor {

QString dataTypeStringFromDataTypeNumber(DBFWDataType type);
/// Both kinds of integer read back as LongLong.
DBFWDataType dataTypeNumberFromDataTypeString(const QString& name);

} // namespace DBFWDataConvertor

/// Changes the shape of a stored table further than DBFWTable::mapTable(), which only adds columns. Each change happens
/// whole or not at all.
///
/// Nothing calls it yet: it serves book libraries whose columns had other names or types.
class DBFWTableBasic {
public:
    struct Field {
        QString name;
        DBFWDataType type;

        bool operator==(const Field&) const = default;
    };
    using Fields = QList<Field>;

    DBFWTableBasic(Database& database, QString tableName) : database_(database), tableName_(std::move(tableName)) {}

    /// For statements that hold no value from outside.
    bool exeSql(const QString& sql);
    bool exeTransactionSqls(const QStringList& statements);

    /// Does nothing to a table that is there.
    bool createTableWithFields(const Fields& fields, const QString& primaryKey);
    /// In their stored order; none when there is no such table.
    Fields selectAllFields() const;
    bool addFields(const Fields& fields);
    bool renameTableFromName(const QString& from, const QString& to);
    bool clearTable();
    bool dropTable();

    /// Gives the table the columns `to`. `renames` holds the new name of each stored column in `from`.
    ///
    /// When no name changes, the missing columns are added. Otherwise the table is built anew, with the columns of
    /// `order` first; a column's values move along if it is one of `to` and keeps its type.
    bool mappingFieldsFromFields(const QStringList& from, const Fields& to, const QString& primaryKey,
                                 const QStringList& renames, const QStringList& order);

private:
    bool rebuild(const Fields& columns, const QString& primaryKey, const QStringList& oldNames,
                 const QStringList& newNames);

    Database& database_;
    const QString tableName_;
};
