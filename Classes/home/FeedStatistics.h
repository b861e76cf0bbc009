#pragma once

#include "database/IndexDataItem.h"

/// The usage events about single items of the feed.
namespace FeedStatistics {

/// `updateType` says what brought it: the kind of the last request.
void logItemIsShown(const IndexDataItem& item, const QString& updateType);
void logHeaderItemIsShown(const IndexDataItem& item);
/// Reported twice: at once, and again with the next batch.
void logItemIsSelected(const IndexDataItem& item);

} // namespace FeedStatistics
