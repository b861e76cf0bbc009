#pragma once

#include "storecore/model/Book.h"

/// Questions about single records. Nothing calls them yet: screens ask for whole lists at once.
namespace BookRecords {

std::optional<Book> bookInfoByName(const QString& fileName);
/// Empty when there is no row.
QString queryFatherBookID(const QString& bookId);
/// The average over the unfinished downloads of an item and its parts; 1 when there is none.
double progressOfBook(const QString& bookId);

} // namespace BookRecords
