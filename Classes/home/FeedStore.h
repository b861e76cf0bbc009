#pragma once

#include "home/FeedFormat.h"

/// What is kept of the feed between runs: the days in the database, the pinned cards in Documents/top_info.plist.
/// Usable on any thread.
namespace FeedStore {

struct Merge {
    /// False when the disk refused, and then nothing has changed.
    bool stored = false;
    int newItems = 0;
    /// The answer asked for the whole feed to be emptied, and it has been.
    bool cleared = false;
};

enum class Clearing { Obeyed, Ignored };

/// Files an answer's items under `day`: new ones are added, known ones rewritten, and those marked so deleted.
/// A card that stands under a later day stays there, unless that day is yet to come.
/// The first daily sentence is the one for the header.
Merge merge(const FeedFormat::Answer& answer, const QString& day, Clearing clearing);

/// Stores the items that are not there yet, each under its own date.
bool addMissing(const QList<IndexDataItem>& items);
/// Likewise, but its day is still to be asked for.
bool addPushed(const IndexDataItem& item);
/// The few sentences that the app brings along.
bool addPackagedFeed();

QList<IndexDataItem> topItems();

/// Every day, and the pinned cards.
bool clear();

} // namespace FeedStore
