#include "storecore/database/Collections.h"

#include "core/Clock.h"
#include "core/NotificationCenter.h"
#include "storecore/StoreNotifications.h"
#include "storecore/database/BookRecords.h"

namespace Collections {
namespace {

using BookRecords::database;

/// A name without a row, as that of the subscriptions, is user -1.
qint64 userIDFromName(const QString& name)
{
    const QVariant id = database().value("SELECT min(id) FROM users WHERE name = ?", {name});
    return id.isValid() ? id.toLongLong() : -1;
}

bool remove(const QString& bookId, const QString& user)
{
    return database().update("DELETE FROM collections WHERE user_id = ? AND book_id = ?",
                             {userIDFromName(user), bookId}) > 0;
}

bool add(const QString& bookId, const QString& user)
{
    return !isBookCollectedByUser(bookId, user) &&
           database().execute("INSERT INTO collections (user_id, book_id, time, sync_status) VALUES (?, ?, ?, 0)",
                              {userIDFromName(user), bookId, QString::number(Clock::milliseconds() / 1000)});
}

} // namespace

void collectBook(const QString& bookId, const QString& user)
{
    bool changed = false;
    const auto change = [&] { changed = remove(kItemPlaceholder + bookId, kDefault) + add(bookId, user) > 0; };
    if (Book::isUsableId(bookId) && BookRecords::transaction(change) && changed)
        NotificationCenter::post(Notifications::kBookCollectionChanged);
}

void unCollectBook(const QString& bookId, const QString& user)
{
    remove(bookId, user);
    NotificationCenter::post(Notifications::kBookCollectionChanged);
}

bool isBookCollectedByUser(const QString& bookId, const QString& user)
{
    return database()
        .value("SELECT 1 FROM collections WHERE user_id = ? AND book_id = ?", {userIDFromName(user), bookId})
        .isValid();
}

QList<Book> booksCollectdbyUser(const QString& user)
{
    const auto progress = BookRecords::progressedOfBooks();
    QList<Book> books;
    for (const Database::Row& row : database().query(
             "SELECT * FROM books WHERE book_id IN (SELECT book_id FROM collections WHERE user_id = ?) ORDER BY id",
             {userIDFromName(user)})) {
        Book& book = books.emplace_back(Book::bookFromDatabaseResult(row));
        book.progress = progress.value(book.bookID).average();
    }
    return books;
}

void collectBookWithTitle(const QString& title, const QString& coverUrl, const QString& id, int type,
                          const QString& desc)
{
    collectBook(BookRecords::insertSimpleBookWithId(id, title, coverUrl, type, desc));
}

void collectBookwithLibInfo(const BSMsgLibInfo& info)
{
    BookRecords::insertBooksWithLibInfo(info);
    collectBook(info.id());
}

} // namespace Collections
