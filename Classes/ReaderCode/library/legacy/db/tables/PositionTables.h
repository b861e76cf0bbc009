#pragma once

#include "bookslegacy/db/tables/UserRows.h"

// The tables of places in books. Storing them and reading a book's are operations of MainDB itself, which takes none
// for a book without a catalog; rows that are given as records are stored as they are.

struct BookMarkDBRecord {
    QString bookId;
    QString indexId;
    QString sectionId;
    CatalogType previewStatus = CatalogType::Full;
    float percent = 0;
    Archived<Bookmark> bookMark;
};

struct BookMemoDBRecord {
    QString bookId;
    QString indexId;
    CatalogType previewStatus = CatalogType::Full;
    Archived<BookMemo> bookMemo;
};

struct BookReadInfoDBRecord {
    QString bookId;
    CatalogType previewStatus = CatalogType::Full;
    Archived<BookReadInfo> readInfo;
};

class BookMarkDBTable : public BookRowsOfUser {
public:
    explicit BookMarkDBTable(MainDB& db) : BookRowsOfUser(db, db.bookMarkTable()) {}

    bool insertRecords(const std::vector<BookMarkDBRecord>& records);
    bool insertRecords(const QString& bookId, CatalogType type, const std::vector<Bookmark>& bookmarks);
    bool deletebookMarkWithBookId(const QString& bookId, const QString& indexId, CatalogType type);
    /// All of the book's.
    bool deletebookMarkWithBookId(const QString& bookId) { return remove(ofBook(bookId)); }
    bool existBookMarkWithBookId(const QString& bookId, const QString& indexId, CatalogType type) const;
    std::vector<Bookmark> selectBookMarkWithBookId(const QString& bookId, const QString& sectionId,
                                                   CatalogType type) const;
    /// The first whose percent has the same six decimals.
    std::optional<Bookmark> bookMarkWithPercent(float percent, const QString& bookId, CatalogType type) const;
    std::optional<Bookmark> bookMarkWithPercent(float percent, const QString& bookId, const QString& sectionId,
                                                CatalogType type) const;
    bool upgradeFromVersion0ToVersion1FromDB(Database& old);
};

/// MainDB keeps every note under the full copy; only converted ones and records may stand under another.
class BookMemoDBTable : public BookRowsOfUser {
public:
    explicit BookMemoDBTable(MainDB& db) : BookRowsOfUser(db, db.bookMemoTable()) {}

    bool insertRecords(const std::vector<BookMemoDBRecord>& records);
    bool insertRecords(const QString& bookId, const std::vector<BookMemo>& memos);
    bool deleteBookMemoWithBookId(const QString& bookId, const QString& indexId, CatalogType type);
    /// All of the book's.
    bool deleteBookMemoWithBookId(const QString& bookId) { return remove(ofBook(bookId)); }
    std::optional<BookMemo> selectBookMemoWithBookId(const QString& bookId, const QString& indexId,
                                                     CatalogType type = CatalogType::Full) const;
    std::vector<BookMemo> selectBookMemosWithBookId(const QString& bookId, CatalogType type) const;
    /// The first layout had no text for a note.
    bool upgradeFromVersion0ToVersion1FromDB(Database& old);
};

class BookReadInfoDBTable : public BookRowsOfUser {
public:
    explicit BookReadInfoDBTable(MainDB& db) : BookRowsOfUser(db, db.bookReadInfoTable()) {}

    bool insertRecords(const std::vector<BookReadInfoDBRecord>& records);
    bool deleteReadInfoWithBookId(const QString& bookId) { return remove(ofBook(bookId)); }
    bool existReadInfoWithBookId(const QString& bookId, CatalogType type) const { return exists(ofCopy(bookId, type)); }
    bool upgradeFromVersion0ToVersion1FromDB(Database& old);
};
