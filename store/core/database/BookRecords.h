#pragma once

#include "storecore/model/Book.h"

/// What the device knows of the store's items: one row for each item, part and trial copy that has been seen.
///
/// Usable on any thread; whatever grows with a list belongs on a worker. A failure is logged and reads as "no row".
namespace BookRecords {

/// The store's file. Its first use in a run turns the downloads that an earlier run left into stopped ones.
Database& database();
/// All of `work`'s changes, or none.
bool transaction(const std::function<void()>& work);

/// Stores an item and its parts, or brings their rows up to date. A downloaded one of another version gets an update.
void insertBooksWithLibInfo(const BSMsgLibInfo& info);
/// The same for a whole list, in one step. Answers the rows as they now are, by id.
QHash<QString, Book> insertBooks(const QList<BSMsgLibInfo>& infos);
/// Unless it has a row.
void insertTrialBook(const Book& trial);
/// A row for what is known by title and cover only, unless it has one. Answers its id, "<type>_<id>".
QString insertSimpleBookWithId(const QString& id, const QString& title, const QString& coverUrl, int type,
                               const QString& desc);
/// With the parts that are bound to it.
void deleteBook(const QString& bookId);

void setBookNotBought(const QString& bookId);
void updateDownloadStatus(DownloadStatus status, const QString& bookId);
void updateDownloadProgress(double progress, const QString& bookId);
/// The same, unless the download has ended by now.
void noteRunningProgress(double progress, const QString& bookId);
/// Status and progress at once.
void updateDownload(DownloadStatus status, double progress, const QString& bookId);

bool isBook(const QString& bookId);
std::optional<Book> bookInfoByID(const QString& bookId);
/// In the server's order.
QList<Book> subBooksOfBook(const QString& bookId);
/// The parts that come and go with the item, since they do not stand on the shelf by themselves.
QList<Book> boundPartsOfBook(const QString& bookId);
std::optional<DownloadStatus> downloadStatusOfBook(const QString& bookId);
QString fileNameFromID(const QString& bookId);

/// The parts that have an update; whole items do not count.
int getCountOfUpdatedLibs();
/// The items that have an update, for themselves or for a part.
QSet<QString> idsWithUpdate();
QSet<QString> idsWithParts();

/// For every item and part with downloads that run or have begun. `running` has the progress that is not stored yet.
QHash<QString, BookProgressInfo> progressedOfBooks(const QHash<QString, double>& running = {});

} // namespace BookRecords
