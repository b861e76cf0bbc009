#pragma once

#include "database/IndexDataItem.h"

#include <QJsonArray>

/// A card that recommends an app, and where it stands among the feed's cards.
struct IndexAppDataItem {
    IndexDataItem item;
    int position = -1;
};

/// What the feed's server sends. Reading changes nothing.
namespace FeedFormat {

struct Answer {
    /// The entries of all days, each dated with the key that it stood under.
    QList<IndexDataItem> items;
    /// The entries that are pinned above the feed, as they came. Without them, the former ones stay.
    std::optional<QJsonArray> top;
};

/// Nothing when the text is no JSON object. Entries that cannot be read are left out.
std::optional<Answer> parseObjectFromJSON(const QByteArray& json);
std::optional<IndexDataItem> parseItem(const QJsonValue& entry, const QString& date = {});

/// Nothing when the text is no JSON object.
std::optional<QList<IndexAppDataItem>> parseAppList(const QByteArray& json);

} // namespace FeedFormat
