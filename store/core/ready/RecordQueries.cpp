/*
 * Answers questions about single records with direct queries on the books table.
 */
#include "storecoreready/RecordQueries.h"

#include "storecore/database/BookRecords.h"

std::optional<Book> BookRecords::bookInfoByName(const QString& fileName)
{
    const auto rows = database().query("SELECT * FROM books WHERE file_path = ?", {fileName});
    // The query sets no order, so among rows with the same file name any may come first.
    return rows.empty() ? std::nullopt : std::optional(Book::bookFromDatabaseResult(rows.front()));
}

QString BookRecords::queryFatherBookID(const QString& bookId)
{
    return database().value("SELECT father_id FROM books WHERE book_id = ?", {bookId}).toString();
}

double BookRecords::progressOfBook(const QString& bookId)
{
    // avg() skips NULL, so coalesce makes a download without progress count as 0: 0.5 and NULL
    // average 0.25, not 0.5.
    const QVariant average =
        database().value("SELECT avg(coalesce(download_progress, 0)) FROM books WHERE (book_id = ? OR father_id = ?) "
                         "AND download_status IN (?, ?)",
                         {bookId, bookId, int(DownloadStatus::Downloading), int(DownloadStatus::Stopped)});
    return average.isValid() ? average.toDouble() : 1;
}
