#pragma once

#include "storecore/model/Book.h"

/// Which items stand on the shelf. A change is announced by "kBookCollectionChanged". Usable on any thread.
namespace Collections {

/// The "user" of everything that has been downloaded or followed on this device.
inline const QString kDefault = QStringLiteral("default");
/// The "user" of the series that have been subscribed to.
inline const QString kSubscriptions = QStringLiteral("subscribe/|\\");

/// How the ids of placeholders begin: one for an item that was recommended, and one for a list.
inline const QString kItemPlaceholder = QStringLiteral("0_");
inline const QString kListPlaceholder = QStringLiteral("37_");

/// The item takes the place of its placeholder.
void collectBook(const QString& bookId, const QString& user = kDefault);
void unCollectBook(const QString& bookId, const QString& user = kDefault);
bool isBookCollectedByUser(const QString& bookId, const QString& user = kDefault);
/// In the order in which the items were first seen, each with the progress of its own and its parts' downloads.
QList<Book> booksCollectdbyUser(const QString& user = kDefault);

/// Collects a placeholder.
void collectBookWithTitle(const QString& title, const QString& coverUrl, const QString& id, int type,
                          const QString& desc);
/// Nothing in the program calls it yet: items are stored with their lists.
void collectBookwithLibInfo(const BSMsgLibInfo& info);

} // namespace Collections
