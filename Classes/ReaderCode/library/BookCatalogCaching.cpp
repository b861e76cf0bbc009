#include "books/BookCatalogCaching.h"

#include "books/OpenBook.h"

namespace {

constexpr std::size_t kRecentBooks = 2;

} // namespace

std::shared_ptr<OpenBook> BookCatalogCaching::find(const QString& bookId, CatalogType type) const
{
    const auto found = open_.find({bookId, type});
    return found == open_.end() ? nullptr : found->second.lock();
}

void BookCatalogCaching::cache(const std::shared_ptr<OpenBook>& book)
{
    std::erase(recent_, book);
    recent_.push_front(book);
    if (recent_.size() > kRecentBooks)
        recent_.pop_back();
    std::erase_if(open_, [](const auto& entry) { return entry.second.expired(); });
    open_[{book->bookId(), book->type()}] = book;
}

void BookCatalogCaching::remove(const QString& bookId, CatalogType type)
{
    std::erase(recent_, find(bookId, type));
    open_.erase({bookId, type});
}
