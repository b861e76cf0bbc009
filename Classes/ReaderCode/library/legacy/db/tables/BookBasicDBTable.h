/*
 * Declares the record of a book's file and the table that stores it by book id. Updates change one
 * column at a time, and the getters for single values read a whole record and pick one member.
 */
#pragma once

#include "bookslegacy/db/tables/UserRows.h"

struct BookBasicDBRecord {
    // Stays empty in the blank record that stands in for a row that is not there.
    QString bookId;
    qint64 updateTime = 0;
    QString fileName;
    /// A BookFileType, or -1 for none.
    int fileType = 0;

    // Compares all four members, the update time included.
    bool operator==(const BookBasicDBRecord&) const = default;
};

/// The name and type of each book's file.
class BookBasicDBTable : public BookRowsOfUser {
public:
    explicit BookBasicDBTable(MainDB& db) : BookRowsOfUser(db, db.bookBasicTable()) {}

    bool insertRecords(const std::vector<BookBasicDBRecord>& records);
    bool updateUpdateTimeWithBookId(const QString& bookId, qint64 time);
    bool updateFileNameWithBookId(const QString& bookId, const QString& fileName);
    bool updateFileTypeWithBookId(const QString& bookId, int fileType);
    // Tells a book by its id alone; deleteBookWithBookIds() calls it for the ids of its list.
    bool deleteBookWithBookId(const QString& bookId) { return remove(ofBook(bookId)); }
    bool deleteBookWithBookIds(const QStringList& bookIds);

    // Tells a stored -1 or empty name from a row that is not there, which the single getters below
    // cannot.
    bool existBookWithBookId(const QString& bookId) const { return exists(ofBook(bookId)); }
    std::optional<BookBasicDBRecord> selectRecordWithBookId(const QString& bookId) const;
    // Without a row these answer 0, an empty name and -1.
    qint64 selectUpdateTimeWithBookId(const QString& bookId) const { return recordOrBlank(bookId).updateTime; }
    QString selectFileNameWithBookId(const QString& bookId) const { return recordOrBlank(bookId).fileName; }
    // Like its two neighbours it runs a select of its own, so read the record once when several
    // values are needed.
    int selectFileTypeWithBookId(const QString& bookId) const { return recordOrBlank(bookId).fileType; }

private:
    BookBasicDBRecord recordOrBlank(const QString& bookId) const;
};
