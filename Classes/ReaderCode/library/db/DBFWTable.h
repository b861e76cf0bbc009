#pragma once

#include "core/Database.h"

/// A table of the reader database. Its primary key "pk" is the digest of the values that identify a row.
class DBFWTable {
public:
    struct Field {
        QString name;
        QString type;
    };
    /// Values by column name. As a condition, the rows that have all of them.
    using Values = QVariantMap;

    /// `keyFields` are the identifying columns, in the order in which they are digested.
    DBFWTable(Database& database, QString name, QList<Field> fields, QStringList keyFields);

    /// Creates the table, or adds the columns that the stored one lacks.
    bool mapTable();

    /// Replaces the row of the same identity.
    bool insertRecord(Values record);
    /// False too when there is no such row.
    bool updateRecords(const Values& changes, const Values& condition);
    bool deleteRecords(const Values& condition);
    /// Nothing on failure.
    std::optional<std::vector<Database::Row>> trySelectRecords(const QString& columns, const Values& condition,
                                                               const QString& order = "rowid");
    std::vector<Database::Row> selectRecords(const QString& columns, const Values& condition,
                                             const QString& order = "rowid");

    Database& database() const { return database_; }
    const QString& name() const { return name_; }
    /// Without "pk".
    const QList<Field>& fields() const { return fields_; }

private:
    QString primaryKey(const Values& record) const;
    Values byKeyIfPossible(const Values& condition) const;

    Database& database_;
    const QString name_;
    const QList<Field> fields_;
    const QStringList keyFields_;
};
