/*
 * Writes and reads the rows that hold a book's file name, file type and update time. Inserts pass
 * their values through own(), while updates, removals and reads pick rows by ofBook(). The
 * single-value getters in the header go through recordOrBlank(), which fills in for a row that is
 * not there.
 */
#include "bookslegacy/db/tables/BookBasicDBTable.h"

bool BookBasicDBTable::insertRecords(const std::vector<BookBasicDBRecord>& records)
{
    return forEach(records, [this](const BookBasicDBRecord& record) {
        // The cast stores a type of -1 as 4294967295; selectRecordWithBookId() turns it back.
        return table_.insertRecord(own({{"book_id", record.bookId},
                                        {"update_time", record.updateTime},
                                        {"file_name", record.fileName},
                                        {"file_type", quint32(record.fileType)}}));
    });
}

bool BookBasicDBTable::updateUpdateTimeWithBookId(const QString& bookId, qint64 time)
{
    return update({{"update_time", time}}, ofBook(bookId));
}

bool BookBasicDBTable::updateFileNameWithBookId(const QString& bookId, const QString& fileName)
{
    return update({{"file_name", fileName}}, ofBook(bookId));
}

bool BookBasicDBTable::updateFileTypeWithBookId(const QString& bookId, int fileType)
{
    // The same cast as on insert, so that a type has one stored form.
    return update({{"file_type", quint32(fileType)}}, ofBook(bookId));
}

bool BookBasicDBTable::deleteBookWithBookIds(const QStringList& bookIds)
{
    return forEach(bookIds, [this](const QString& bookId) { return deleteBookWithBookId(bookId); });
}

std::optional<BookBasicDBRecord> BookBasicDBTable::selectRecordWithBookId(const QString& bookId) const
{
    const auto rows = select("update_time, file_name, file_type", ofBook(bookId));
    if (rows.empty())
        return std::nullopt;
    // The indexes follow the order of the names in the select. The id comes from the argument, as
    // it is not selected, and int() makes 4294967295 into -1 again.
    return BookBasicDBRecord{bookId, rows.front().integer(0), rows.front().text(1), int(rows.front().integer(2))};
}

BookBasicDBRecord BookBasicDBTable::recordOrBlank(const QString& bookId) const
{
    // A default record would say file type 0, which could pass for a stored one, so -1 is set
    // here.
    return selectRecordWithBookId(bookId).value_or(BookBasicDBRecord{.fileType = -1});
}
