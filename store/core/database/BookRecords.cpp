#include "storecore/database/BookRecords.h"

#include "database/BSDatabase.h"

namespace BookRecords {
namespace {

constexpr int kDownloading = int(DownloadStatus::Downloading);
constexpr int kStopped = int(DownloadStatus::Stopped);
constexpr int kUpdateAvailable = int(DownloadStatus::UpdateAvailable);

/// The item that a row belongs to on the shelf.
const QString kTopId = "CASE father_id WHEN '-1' THEN book_id ELSE father_id END";
const QString kIsOnShelf = "book_id IN (SELECT book_id FROM collections)";

void resetDownloadStatus(Database& database)
{
    database.execute("UPDATE books SET download_status = ? WHERE download_status = ?", {kStopped, kDownloading});
}

QList<Book> partsWhere(const QString& condition, const QString& fatherId)
{
    QList<Book> parts;
    if (fatherId == Book::kNoFather)
        return parts;
    for (const Database::Row& row :
         database().query("SELECT * FROM books WHERE " + condition + " ORDER BY id", {fatherId}))
        parts.append(Book::bookFromDatabaseResult(row));
    return parts;
}

void insertRow(const Book& book, const QString& provider = {})
{
    database().execute("INSERT INTO books (book_id, father_id, title, abstract, domain, provider, create_time, "
                       "update_time, version, download_status, file_path, file_md5, size, count, size_name, "
                       "size_content, cover_path, price, is_bought, press) "
                       "VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, '', ?, ?, ?, ?, ?, ?, ?, ?, ?)",
                       {book.bookID, book.fatherId, book.displayName, book.abstract, book.domain, provider,
                        book.createTime, book.updateTime, book.version, int(book.downloadStatus), book.md5, book.size,
                        book.count, book.sizeName, book.sizeContent, book.coverFileURL, book.price, book.isBought,
                        book.press});
}

void storeNewVersion(const Book& stored, const Book& offered)
{
    const DownloadStatus status = stored.isDownloaded() ? DownloadStatus::UpdateAvailable : stored.downloadStatus;
    database().execute("UPDATE books SET download_status = ?, download_progress = 0, version = ?, file_md5 = ?, "
                       "size = ?, count = ?, size_name = ?, size_content = ? WHERE book_id = ?",
                       {int(status), offered.version, offered.md5, offered.size, offered.count, offered.sizeName,
                        offered.sizeContent, offered.bookID});
}

/// For a part that was known before its series, as from a link. The rows keep the server's order of the parts.
void joinSeries(const QString& bookId, const QString& fatherId)
{
    database().execute("UPDATE books SET father_id = ?, id = (SELECT max(id) + 1 FROM books) WHERE book_id = ?",
                       {fatherId, bookId});
}

void insertBook(const BSMsgLibInfo& info, const QString& fatherId)
{
    Book offered = Book::bookFromBSMsgLibInfo(info);
    offered.version = int(info.statistic().integer("version"));
    offered.fatherId = fatherId;
    const auto stored = bookInfoByID(offered.bookID);
    if (!stored)
        return insertRow(offered, info.meta().text("provider"));
    if (fatherId != Book::kNoFather && fatherId != stored->fatherId)
        joinSeries(offered.bookID, fatherId);

    // An entry that says nothing of the package is no news of one.
    if (info.statistic().text("version").isEmpty())
        offered.version = stored->version;
    const bool isNewVersion = stored->version != offered.version;
    if (isNewVersion)
        storeNewVersion(*stored, offered);
    // Not every list says what has been bought, so only a new offer can take that back.
    const bool isBought = offered.isBought || (stored->isBought && !isNewVersion && stored->price == offered.price);
    // A checksum that the server has corrected must be taken, or every download would fail against the old one.
    const QString md5 = offered.md5.isEmpty() && !isNewVersion ? stored->md5 : offered.md5;
    if (std::tie(offered.coverFileURL, offered.price, isBought, offered.press, md5) !=
        std::tie(stored->coverFileURL, stored->price, stored->isBought, stored->press, stored->md5)) {
        database().execute(
            "UPDATE books SET cover_path = ?, price = ?, is_bought = ?, press = ?, file_md5 = ? WHERE book_id = ?",
            {offered.coverFileURL, offered.price, isBought, offered.press, md5, offered.bookID});
    }
}

} // namespace

Database& database()
{
    static Database& opened = []() -> Database& {
        Database& file = BSDatabase::sharedInstance().connection();
        resetDownloadStatus(file);
        return file;
    }();
    return opened;
}

bool transaction(const std::function<void()>& work)
{
    database();
    return BSDatabase::sharedInstance().transaction(work);
}

void insertBooksWithLibInfo(const BSMsgLibInfo& info)
{
    if (!Book::isUsableId(info.id()))
        return;
    transaction([&] {
        insertBook(info, Book::kNoFather);
        for (const BSMsgLibInfo& part : info.serial()) {
            if (Book::isUsableId(part.id()) && part.id() != info.id())
                insertBook(part, info.id());
        }
    });
}

QHash<QString, Book> insertBooks(const QList<BSMsgLibInfo>& infos)
{
    transaction([&] { std::ranges::for_each(infos, insertBooksWithLibInfo); });
    QHash<QString, Book> stored;
    for (const BSMsgLibInfo& info : infos)
        stored[info.id()] = bookInfoByID(info.id()).value_or(Book::bookFromBSMsgLibInfo(info));
    return stored;
}

void insertTrialBook(const Book& trial)
{
    transaction([&] {
        if (Book::isUsableId(trial.bookID) && !isBook(trial.bookID))
            insertRow(
                {.bookID = trial.bookID, .size = trial.size, .md5 = trial.md5, .downloadStatus = trial.downloadStatus});
    });
}

QString insertSimpleBookWithId(const QString& id, const QString& title, const QString& coverUrl, int type,
                               const QString& desc)
{
    const QString placeholder = QString::number(type) + '_' + id;
    transaction([&] {
        if (Book::isUsableId(placeholder) && !isBook(placeholder))
            insertRow({.bookID = placeholder, .displayName = title, .abstract = desc, .coverFileURL = coverUrl});
    });
    return placeholder;
}

void deleteBook(const QString& bookId)
{
    if (!Book::isUsableId(bookId))
        return;
    transaction([&] {
        database().execute("UPDATE books SET father_id = '-1' WHERE father_id = ? AND " + kIsOnShelf, {bookId});
        database().execute("DELETE FROM books WHERE book_id = ? OR father_id = ?", {bookId, bookId});
    });
}

void setBookNotBought(const QString& bookId)
{
    database().execute("UPDATE books SET is_bought = 0 WHERE book_id = ? AND is_bought", {bookId});
}

void updateDownloadStatus(DownloadStatus status, const QString& bookId)
{
    database().execute("UPDATE books SET download_status = ?, file_path = ? WHERE book_id = ?",
                       {int(status), fileNameFromID(bookId), bookId});
}

void updateDownloadProgress(double progress, const QString& bookId)
{
    database().execute("UPDATE books SET download_progress = ? WHERE book_id = ?", {progress, bookId});
}

void noteRunningProgress(double progress, const QString& bookId)
{
    database().execute("UPDATE books SET download_progress = ? WHERE book_id = ? AND download_status = ?",
                       {progress, bookId, kDownloading});
}

void updateDownload(DownloadStatus status, double progress, const QString& bookId)
{
    transaction([&] {
        updateDownloadStatus(status, bookId);
        updateDownloadProgress(progress, bookId);
    });
}

bool isBook(const QString& bookId)
{
    return downloadStatusOfBook(bookId).has_value();
}

std::optional<Book> bookInfoByID(const QString& bookId)
{
    const auto rows = database().query("SELECT * FROM books WHERE book_id = ?", {bookId});
    return rows.empty() ? std::nullopt : std::optional(Book::bookFromDatabaseResult(rows.front()));
}

QList<Book> subBooksOfBook(const QString& bookId)
{
    return partsWhere("father_id = ?", bookId);
}

QList<Book> boundPartsOfBook(const QString& bookId)
{
    return partsWhere("father_id = ? AND NOT " + kIsOnShelf, bookId);
}

std::optional<DownloadStatus> downloadStatusOfBook(const QString& bookId)
{
    const QVariant status = database().value("SELECT download_status FROM books WHERE book_id = ?", {bookId});
    return status.isValid() ? std::optional(DownloadStatus(status.toInt())) : std::nullopt;
}

QString fileNameFromID(const QString& bookId)
{
    return bookId + ".epub";
}

int getCountOfUpdatedLibs()
{
    return database()
        .value("SELECT count(*) FROM books WHERE father_id != '-1' AND download_status = ?", {kUpdateAvailable})
        .toInt();
}

QSet<QString> idsWithUpdate()
{
    QSet<QString> ids;
    for (const Database::Row& row :
         database().query("SELECT book_id, " + kTopId + " FROM books WHERE download_status = ?", {kUpdateAvailable}))
        ids << row.text(0) << row.text(1);
    return ids;
}

QSet<QString> idsWithParts()
{
    QSet<QString> ids;
    for (const Database::Row& row : database().query("SELECT DISTINCT father_id FROM books WHERE father_id != '-1'"))
        ids << row.text(0);
    return ids;
}

QHash<QString, BookProgressInfo> progressedOfBooks(const QHash<QString, double>& running)
{
    QHash<QString, BookProgressInfo> sums;
    for (const Database::Row& row : database().query(
             "SELECT " + kTopId + ", book_id, download_progress FROM books WHERE download_status IN (?, ?)",
             {kDownloading, kStopped})) {
        if (row.real(2) == 0 && !running.contains(row.text(1)))
            continue;
        // A part may stand on the shelf beside its series.
        for (const QString& id : QSet{row.text(0), row.text(1)}) {
            BookProgressInfo& sum = sums[id];
            sum.totalProgress += running.value(row.text(1), row.real(2));
            ++sum.count;
        }
    }
    return sums;
}

} // namespace BookRecords
