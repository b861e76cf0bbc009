#pragma once

#include "books/db/DBFWTable.h"
#include "books/model/BookPosition.h"

#include <cmath>

/// One user's view of the reader database: shelf, catalogs, positions, bookmarks and notes. Usable on any thread.
///
/// Records go in and come out as they are stored; OpenBook turns them into what the reader sees. A row that cannot be
/// decoded counts as absent.
class MainDB {
public:
    struct Catalogs {
        BookCatalog original;
        BookCatalog combined;
    };

    MainDB(const QString& path, QString user);

    /// Everything that `work` writes, or nothing.
    bool transaction(const std::function<bool()>& work) { return database_.transaction(work); }

    /// Puts the entry at the end of the shelf, and gives it its place and, if it has none, its time.
    bool saveSubscriptionEntry(Column& entry);
    /// In shelf order.
    std::vector<Column> subscribedEntries();
    std::optional<Column> subscribedEntryWithId(const QString& bookId);

    bool insertCatalogs(const QString& bookId, CatalogType type, const Catalogs& catalogs);
    /// Never brings a deleted book back.
    bool updateCatalogs(const QString& bookId, CatalogType type, const Catalogs& catalogs);
    std::optional<Catalogs> catalogsOfBook(const QString& bookId, CatalogType type);
    bool otherUserHasBook(const QString& bookId, CatalogType type);

    // The three inserts refuse a book that has no catalog, so that a reader closing late leaves no rows behind.

    bool insertBookReadInfo(const QString& bookId, CatalogType type, const BookReadInfo& info);
    std::optional<BookReadInfo> bookReadInfoOfBook(const QString& bookId, CatalogType type);

    bool insertBookMark(const QString& bookId, CatalogType type, const Bookmark& bookmark);
    /// The six decimals by which a bookmark is found again.
    static double storedPercent(float percent) { return std::trunc(percent * 1e6f) / 1e6; }
    std::vector<Bookmark> bookMarksOfBook(const QString& bookId, CatalogType type);
    /// From every copy of the book.
    bool deleteBookMarkWithId(const QString& bookId, const QString& indexId);

    /// Notes are shared by all copies of a book.
    bool insertBookMemo(const QString& bookId, const BookMemo& memo);
    std::vector<BookMemo> bookMemosOfBook(const QString& bookId);
    bool existBookMemoWithId(const QString& bookId, const QString& indexId);
    bool deleteBookMemoWithId(const QString& bookId, const QString& indexId);

    /// Names the import that the book's rows come from.
    bool setLastImport(const QString& bookId, const QString& name);
    /// Empty when there is none; nothing when the database cannot tell.
    std::optional<QString> lastImport(const QString& bookId);

    /// Every row of every copy.
    bool deleteBook(const QString& bookId);

    // For the classes in legacy/, which offer the finer operations. Nothing else calls these.

    const QString& user() const { return user_; }
    DBFWTable& userKVTable() { return userKVTable_; }
    DBFWTable& subscriptionTable() { return subscriptionTable_; }
    DBFWTable& bookBasicTable() { return bookBasicTable_; }
    DBFWTable& bookCatalogTable() { return bookCatalogTable_; }
    DBFWTable& bookMarkTable() { return bookMarkTable_; }
    DBFWTable& bookMemoTable() { return bookMemoTable_; }
    DBFWTable& bookReadInfoTable() { return bookReadInfoTable_; }

private:
    using Values = DBFWTable::Values;

    bool mapTables();
    std::vector<Column> entries(const Values& shelfCondition, const Values& bookCondition);
    bool insertIfBookExists(DBFWTable& table, const QString& bookId, const Values& record);
    /// `values` and this user.
    Values own(Values values = {}) const;
    Values ofCopy(const QString& bookId, CatalogType type, Values values = {}) const;

    const QString user_;
    Database database_;
    DBFWTable userKVTable_;
    DBFWTable subscriptionTable_;
    DBFWTable bookBasicTable_;
    DBFWTable bookCatalogTable_;
    DBFWTable bookMarkTable_;
    DBFWTable bookMemoTable_;
    DBFWTable bookReadInfoTable_;
};
