#pragma once

#include "books/db/MainDB.h"
#include "books/model/KeyedArchive.h"

/// A record as a row holds it: made from the record, or from its archive, which is then stored as it is.
template <class Record>
struct Archived {
    Archived() = default;
    Archived(const Record& record) : bytes(KeyedArchive::encode(record)) {}
    Archived(QByteArray archive) : bytes(std::move(archive)) {}

    QByteArray bytes;
};

/// The base of the classes that offer the finer operations on one table of a MainDB, for the rows of its user. They
/// hold nothing, and are made where they are needed. What changes several rows changes all or none.
///
/// Nothing calls the classes of this folder yet: they convert book libraries of the first layout, and copy, search and
/// number rows as older versions of the shelf did.
class UserRows {
protected:
    using Values = DBFWTable::Values;
    using Row = Database::Row;

    UserRows(MainDB& db, DBFWTable& table) : db_(db), table_(table) {}

    Values own(Values values = {}) const;
    std::vector<Row> select(const QString& columns, const Values& condition, const QString& order = "rowid") const;
    bool exists(const Values& condition) const { return !select("pk", condition).empty(); }
    /// Of the first row; invalid without one.
    QVariant value(const QString& column, const Values& condition) const;
    /// No matching row is no failure.
    bool update(const Values& changes, const Values& condition);
    bool remove(const Values& condition) { return table_.deleteRecords(own(condition)); }

    /// Stores the rows once more, with `changes` to the values that identify them.
    bool copy(const Values& condition, const Values& changes, const std::function<bool(const Row&)>& skip = {});

    /// Inserts what `convert` makes of each row that `query` finds in a database of the first layout, whichever user's
    /// it is. Without `oldTable` there is nothing to do.
    bool upgrade(Database& old, const QString& oldTable, const std::function<Values(const Row&)>& convert,
                 const QString& query = {});

    bool forEach(const auto& items, auto write)
    {
        return std::ranges::empty(items) || db_.transaction([&] { return std::ranges::all_of(items, write); });
    }

    /// Those that can be decoded.
    template <class Record>
    std::vector<Record> decoded(const QString& column, const Values& condition) const
    {
        std::vector<Record> records;
        for (const Row& row : select(column, condition)) {
            if (const auto record = KeyedArchive::decode<Record>(row.bytes(0)))
                records.push_back(*record);
        }
        return records;
    }

    template <class Record>
    std::optional<Record> firstDecoded(const QString& column, const Values& condition) const
    {
        const auto records = decoded<Record>(column, condition);
        return records.empty() ? std::nullopt : std::optional(records.front());
    }

    MainDB& db_;
    DBFWTable& table_;
};

/// A table whose rows belong to books. Copying leaves the source as it is, and replaces rows of the same identity.
class BookRowsOfUser : public UserRows {
public:
    /// The rows stay under the old id too.
    bool updateBookId(const QString& bookId, const QString& newId);
    bool copyBookFromUser(const QString& toUser, const QStringList& notCopyIds = {});
    bool copyBook(const QString& bookId, const QString& toUser);

protected:
    using UserRows::UserRows;

    static Values ofBook(const QString& bookId) { return {{"book_id", bookId}}; }
    static Values ofCopy(const QString& bookId, CatalogType type, Values more = {});
};
