#pragma once

#include "books/model/BookCatalog.h"

#include <deque>
#include <map>
#include <memory>

class OpenBook;

/// Knows every book that somebody has open, and keeps the last two open itself. Its owner guards it.
class BookCatalogCaching {
public:
    /// Null when nobody has it.
    std::shared_ptr<OpenBook> find(const QString& bookId, CatalogType type) const;
    /// Adds the book, or makes it the latest.
    void cache(const std::shared_ptr<OpenBook>& book);
    void remove(const QString& bookId, CatalogType type);

private:
    std::map<std::pair<QString, CatalogType>, std::weak_ptr<OpenBook>> open_;
    std::deque<std::shared_ptr<OpenBook>> recent_;
};
