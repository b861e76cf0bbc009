#pragma once

#include "books/model/BookCatalog.h"

/// Turns the catalog that a parser made into the two that are stored.
namespace CatalogBuilder {

/// Settles the folder of the pages and looks at every page file in `bookFolder`: its digest, whether it is there, and
/// a first estimate of its page counts, which the reader replaces as it measures.
BookCatalog prepareCatalog(BookCatalog parsed, const QString& bookFolder, CatalogType type);

/// Joins runs of short sections, so that the reader need not load a web page every few pages, and links `original` to
/// the result. The same sections with the same text always give the same ids.
BookCatalog combineBookSections(BookCatalog& original, CatalogType type);

} // namespace CatalogBuilder
