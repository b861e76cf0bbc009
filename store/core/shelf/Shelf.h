#pragma once

#include "storecore/model/Book.h"

/// What stands on the shelf.
namespace Shelf {

struct Item {
    Book book;
    /// For itself, or for one of its parts.
    bool hasUpdate = false;
    /// A series, which has no files of its own even when all of its parts are downloaded.
    bool hasParts = false;
};

/// The subscriptions first, then the rest. Blocks: use it on a worker.
QList<Item> items();

/// Whether the item, its trial copy or one of its bound parts has highlights, notes or bookmarks. Blocks: use it on a
/// worker.
bool hasMarks(const Book& book);
/// Takes an item off, with its bound parts, its trial copy, their downloads and all of their files. Main thread.
void remove(const Book& book);

/// Whether the server's first recommendations have been put on the shelf; they are asked for until then.
bool hasRecommendations();
/// Puts them there as placeholders, but for the items that are `unwanted`. Blocks: use it on a worker.
void takeRecommendations(const QJsonArray& entries, const QSet<QString>& unwanted = {});

} // namespace Shelf
