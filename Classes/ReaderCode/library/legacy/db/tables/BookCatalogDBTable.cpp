/*
 * Stores a book's original and combined catalogs as archived bytes in two columns of one row, and
 * decodes them when they are read. A row is found by book id and copy, through ofCopy(). The
 * upgrade joins the two tables of the first layout into such rows.
 */
#include "bookslegacy/db/tables/BookCatalogDBTable.h"

namespace {

// Inserts, updates, reads and the upgrade share these names, so a column renamed here changes for
// all of them, but not in the stored table.
const QString kOriginal = "catalog_data";
const QString kMapping = "mapping_catalog_data";

} // namespace

bool BookCatalogDBTable::insertRecords(const std::vector<BookCatalogDBRecord>& records)
{
    return forEach(records, [this](const BookCatalogDBRecord& record) {
        const Values catalogs{{kOriginal, record.catalog.bytes}, {kMapping, record.mappingCatalog.bytes}};
        return table_.insertRecord(own(ofCopy(record.bookId, record.previewStatus, catalogs)));
    });
}

bool BookCatalogDBTable::updateCatalogWithBookId(const QString& bookId, CatalogType type,
                                                 const Archived<BookCatalog>& catalog)
{
    // Writes one column only; the combined catalog in the same row stays as it was and may need
    // its own update.
    return update({{kOriginal, catalog.bytes}}, ofCopy(bookId, type));
}

bool BookCatalogDBTable::updateMappingCatalogWithBookId(const QString& bookId, CatalogType type,
                                                        const Archived<BookCatalog>& catalog)
{
    return update({{kMapping, catalog.bytes}}, ofCopy(bookId, type));
}

std::optional<BookCatalog> BookCatalogDBTable::selectCatalogWithBookId(const QString& bookId, CatalogType type) const
{
    return firstDecoded<BookCatalog>(kOriginal, ofCopy(bookId, type));
}

std::optional<BookCatalog> BookCatalogDBTable::selectMappingCatalogWithBookId(const QString& bookId,
                                                                              CatalogType type) const
{
    return firstDecoded<BookCatalog>(kMapping, ofCopy(bookId, type));
}

bool BookCatalogDBTable::upgradeFromVersion0ToVersion1FromDB(Database& old)
{
    const auto convert = [](const Row& row) {
        // The numbers are places in the select below, so both must change together. The archives
        // move as bytes, without being decoded.
        return ofCopy(row.text(0), CatalogType(row.integer(1)),
                      {{"username", row.text(2)}, {kOriginal, row.bytes(3)}, {kMapping, row.bytes(4)}});
    };
    // The left join keeps a catalog that has no combined one, while a combined one alone is not
    // read. Joining on all three columns keeps the copies and users of one book apart.
    return upgrade(old, "catalog", convert,
                   "select book_id, is_preview, username, catalog.catalog, mappingcatalog.catalog"
                   " from catalog left outer join mappingcatalog using (book_id, is_preview, username)");
}
