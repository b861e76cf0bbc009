/*
 * Stores bookmarks, notes and reading places as archives, with the values needed for searching in
 * columns beside them. Records go straight into the table, while plain bookmarks and notes are
 * passed on to MainDB. Reads pick rows by ofCopy() and decode the archive column. The upgrades
 * rebuild each object from the separate columns of the first layout, encode it, and add the old
 * row's identity through withOldIdentity().
 */
#include "bookslegacy/db/tables/PositionTables.h"

namespace {

// Shared by the three upgrades, whose old tables must therefore all have these columns. Two of
// them change a member afterwards.
BookPosition oldPosition(const Database::Row& row)
{
    return {.chapterId = row.text("chapter_id"),
            .sectionId = row.text("section_id"),
            .portraitPage = int(row.integer("portrait_page")),
            .landscapePage = int(row.integer("landscape_page")),
            .fontSize = int(row.integer("font_size")),
            .isOriginalSection = row.integer("is_original_section") > 0};
}

/// `values`, and whose copy of which book the old row belongs to.
DBFWTable::Values withOldIdentity(const Database::Row& row, DBFWTable::Values values)
{
    // The old is_preview becomes preview_status, and the user is the old row's own, so rows of
    // several users stay apart.
    values.insert({{"book_id", row.text("book_id")},
                   {"preview_status", row.integer("is_preview")},
                   {"username", row.text("username")}});
    return values;
}

} // namespace

bool BookMarkDBTable::insertRecords(const std::vector<BookMarkDBRecord>& records)
{
    return forEach(records, [this](const BookMarkDBRecord& record) {
        // The index, section and percent repeat what the archive holds, because a query cannot
        // look inside it. They come from the record and are not checked against the archive.
        return table_.insertRecord(own(ofCopy(record.bookId, record.previewStatus,
                                              {{"index_id", record.indexId},
                                               {"section_id", record.sectionId},
                                               {"percent", MainDB::storedPercent(record.percent)},
                                               {"bookmark_data", record.bookMark.bytes}})));
    });
}

bool BookMarkDBTable::insertRecords(const QString& bookId, CatalogType type, const std::vector<Bookmark>& bookmarks)
{
    // Unlike the overload for records, this leaves the making of the row, and the check for a
    // catalog, to MainDB.
    return forEach(bookmarks, [&](const Bookmark& bookmark) { return db_.insertBookMark(bookId, type, bookmark); });
}

bool BookMarkDBTable::deletebookMarkWithBookId(const QString& bookId, const QString& indexId, CatalogType type)
{
    // Both the copy and the index must match, so a bookmark with the same index in the book's
    // other copy stays.
    return remove(ofCopy(bookId, type, {{"index_id", indexId}}));
}

bool BookMarkDBTable::existBookMarkWithBookId(const QString& bookId, const QString& indexId, CatalogType type) const
{
    return exists(ofCopy(bookId, type, {{"index_id", indexId}}));
}

std::vector<Bookmark> BookMarkDBTable::selectBookMarkWithBookId(const QString& bookId, const QString& sectionId,
                                                                CatalogType type) const
{
    // Filters by the section_id column, not by the section inside the archive, so the two must
    // agree.
    return decoded<Bookmark>("bookmark_data", ofCopy(bookId, type, {{"section_id", sectionId}}));
}

std::optional<Bookmark> BookMarkDBTable::bookMarkWithPercent(float percent, const QString& bookId,
                                                             CatalogType type) const
{
    // The percent must pass through storedPercent() here as it did on insert, or equal places
    // would not match. As six decimals count, 0.1234561 finds a bookmark stored with 0.1234564.
    return firstDecoded<Bookmark>("bookmark_data", ofCopy(bookId, type, {{"percent", MainDB::storedPercent(percent)}}));
}

std::optional<Bookmark> BookMarkDBTable::bookMarkWithPercent(float percent, const QString& bookId,
                                                             const QString& sectionId, CatalogType type) const
{
    // The section narrows the search when bookmarks in different sections share a percent.
    return firstDecoded<Bookmark>(
        "bookmark_data",
        ofCopy(bookId, type, {{"percent", MainDB::storedPercent(percent)}, {"section_id", sectionId}}));
}

bool BookMarkDBTable::upgradeFromVersion0ToVersion1FromDB(Database& old)
{
    return upgrade(old, "bookmark", [](const Row& row) {
        // The empty braces stand for a member that is not filled from the old row. The percentage
        // is narrowed to float before it is stored, as bookMarkWithPercent() also starts from a
        // float.
        const Bookmark bookmark{
            oldPosition(row), row.text("index_id"), row.text("time_string"), {}, float(row.real("percentage"))};
        // The columns are taken from the bookmark just built, so they agree with the archive
        // encoded beside them.
        return withOldIdentity(row, {{"index_id", bookmark.indexId},
                                     {"section_id", bookmark.sectionId},
                                     {"percent", MainDB::storedPercent(bookmark.percent)},
                                     {"bookmark_data", KeyedArchive::encode(bookmark)}});
    });
}

bool BookMemoDBTable::insertRecords(const std::vector<BookMemoDBRecord>& records)
{
    return forEach(records, [this](const BookMemoDBRecord& record) {
        // A note has only its index beside the archive, so it can be looked up by index but not by
        // section.
        const Values memo{{"index_id", record.indexId}, {"bookmemo_data", record.bookMemo.bytes}};
        return table_.insertRecord(own(ofCopy(record.bookId, record.previewStatus, memo)));
    });
}

bool BookMemoDBTable::insertRecords(const QString& bookId, const std::vector<BookMemo>& memos)
{
    // No copy is passed on, since MainDB chooses it; only the overload for records can name
    // another.
    return forEach(memos, [&](const BookMemo& memo) { return db_.insertBookMemo(bookId, memo); });
}

bool BookMemoDBTable::deleteBookMemoWithBookId(const QString& bookId, const QString& indexId, CatalogType type)
{
    return remove(ofCopy(bookId, type, {{"index_id", indexId}}));
}

std::optional<BookMemo> BookMemoDBTable::selectBookMemoWithBookId(const QString& bookId, const QString& indexId,
                                                                  CatalogType type) const
{
    // The type must be the one the note is stored under: a converted note of a preview is not
    // found with the default, Full.
    return firstDecoded<BookMemo>("bookmemo_data", ofCopy(bookId, type, {{"index_id", indexId}}));
}

std::vector<BookMemo> BookMemoDBTable::selectBookMemosWithBookId(const QString& bookId, CatalogType type) const
{
    // Gives the notes of one copy only, in whatever order the rows come, as no order is asked for
    // here.
    return decoded<BookMemo>("bookmemo_data", ofCopy(bookId, type));
}

bool BookMemoDBTable::upgradeFromVersion0ToVersion1FromDB(Database& old)
{
    return upgrade(old, "bookmemo", [](const Row& row) {
        BookMemo memo{oldPosition(row), row.text("index_id"), row.text("time_string"), {}, int(row.integer("color"))};
        // Overrides what oldPosition() read, so a converted note never counts as being in an
        // original section, even where the old row says 1.
        memo.isOriginalSection = false;
        return withOldIdentity(row, {{"index_id", memo.indexId}, {"bookmemo_data", KeyedArchive::encode(memo)}});
    });
}

bool BookReadInfoDBTable::insertRecords(const std::vector<BookReadInfoDBRecord>& records)
{
    return forEach(records, [this](const BookReadInfoDBRecord& record) {
        // A reading place has no index of its own; the book and the copy are all that tell its row
        // from others.
        const Values place{{"read_info_data", record.readInfo.bytes}};
        return table_.insertRecord(own(ofCopy(record.bookId, record.previewStatus, place)));
    });
}

bool BookReadInfoDBTable::upgradeFromVersion0ToVersion1FromDB(Database& old)
{
    return upgrade(old, "readinfo", [](const Row& row) {
        BookReadInfo info{oldPosition(row), float(row.real("percentage"))};
        // The chapter is dropped before encoding, so a converted place relies on its section,
        // pages and percentage. Bookmarks and notes keep theirs.
        info.chapterId.clear();
        return withOldIdentity(row, {{"read_info_data", KeyedArchive::encode(info)}});
    });
}
