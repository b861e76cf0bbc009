#pragma once

#include "books/BookCatalogCaching.h"
#include "books/OpenBook.h"
#include "books/import/ImportResult.h"
#include "core/SerialQueue.h"

#include <span>

class Workshop;

/// Keeps the folders of the books, their rows and the open books in step. Usable on any thread.
class BookMgr {
public:
    /// Undoes whatever import was cut short in an earlier run.
    explicit BookMgr(MainDB& db);

    /// Null when there is no such copy, or it has no sections.
    std::shared_ptr<OpenBook> openBook(const QString& bookId, CatalogType type);

    /// Puts a book file of any type on the shelf as the full book, leaving the source alone. A book of the same id is
    /// replaced, and keeps its position, bookmarks, notes, and the highlights whose passages are still there. Blocks.
    ImportResult importEpubBook(const QString& source, const ImportOptions& options);

    /// Whether the full book has highlights, notes or bookmarks. Blocks.
    bool hasMarks(const QString& bookId);

    /// Every copy, with its files, marks and shelf entry. False for an id that no book can have, and when something
    /// could not be removed. Blocks.
    bool deleteBook(const QString& bookId);

private:
    /// In legacy/.
    friend class PlainBook;

    /// Runs `change` while no open copy of these types writes, and lets go of them if it succeeds.
    bool endEditions(const QString& bookId, std::span<const CatalogType> types, const std::function<bool()>& change);
    bool install(Workshop& workshop, Column& entry, const MainDB::Catalogs& catalogs);

    MainDB& db_;
    /// Guards the cache, and keeps a book from being opened while it is replaced or deleted.
    std::mutex mutex_;
    BookCatalogCaching catalogCaching_;
    SerialQueue catalogWriter_{"catalogs"};
};
