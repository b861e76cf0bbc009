/*
 * Declares the row that holds both catalogs of one copy of a book, and the table that stores it.
 * The catalogs travel in as archives and come out decoded, each by its own call.
 */
#pragma once

#include "bookslegacy/db/tables/UserRows.h"

struct BookCatalogDBRecord {
    QString bookId;
    CatalogType previewStatus = CatalogType::Full;
    // Its bytes are written as they are, so whoever fills the record encodes the catalog first.
    Archived<BookCatalog> catalog;
    /// The combined one.
    Archived<BookCatalog> mappingCatalog;
};

/// A book's two catalogs, one at a time. MainDB finds a book only when it has both.
class BookCatalogDBTable : public BookRowsOfUser {
public:
    explicit BookCatalogDBTable(MainDB& db) : BookRowsOfUser(db, db.bookCatalogTable()) {}

    bool insertRecords(const std::vector<BookCatalogDBRecord>& records);
    bool updateCatalogWithBookId(const QString& bookId, CatalogType type, const Archived<BookCatalog>& catalog);
    bool updateMappingCatalogWithBookId(const QString& bookId, CatalogType type, const Archived<BookCatalog>& catalog);
    // Removes one copy's row, with both catalogs; the overload below takes no type and so is not
    // limited to a copy.
    bool deleteBookWithBookId(const QString& bookId, CatalogType type) { return remove(ofCopy(bookId, type)); }
    bool deleteBookWithBookId(const QString& bookId) { return remove(ofBook(bookId)); }
    // Asks only for the row and decodes neither catalog, so a true does not promise that one can
    // be read.
    bool existBookWithBookId(const QString& bookId, CatalogType type) const { return exists(ofCopy(bookId, type)); }
    std::optional<BookCatalog> selectCatalogWithBookId(const QString& bookId, CatalogType type) const;
    std::optional<BookCatalog> selectMappingCatalogWithBookId(const QString& bookId, CatalogType type) const;
    bool upgradeFromVersion0ToVersion1FromDB(Database& old);
};
