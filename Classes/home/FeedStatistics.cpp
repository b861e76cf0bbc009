#include "home/FeedStatistics.h"

#include "stats/DictStatistics.h"

using namespace DictStatistics;

namespace {

FeedItem factsOf(const IndexDataItem& item)
{
    return {item.item_id, item.type_name, item.tag, item.version, item.target_url, item.en_desc};
}

} // namespace

void FeedStatistics::logItemIsShown(const IndexDataItem& item, const QString& updateType)
{
    if (item.item_id.isEmpty())
        return;
    if (item.type == IndexDataItem::Type::App)
        logAppAdsEventWithType(EventType::Show, "infoline_shown", item.item_id);
    else
        logFeedUpdateEvent(EventType::Show, "infoline_shown", factsOf(item), updateType);
}

void FeedStatistics::logHeaderItemIsShown(const IndexDataItem& item)
{
    if (!item.item_id.isEmpty())
        logFeedUpdateEvent(EventType::Show, "infoline_shown", {item.item_id, item.type_name}, "header");
}

void FeedStatistics::logItemIsSelected(const IndexDataItem& item)
{
    for (const auto& [name, road] : {std::pair{"online_index_detail", Road::Instant}, {"index_detail", Road::Stored}}) {
        if (item.type == IndexDataItem::Type::App)
            logAppAdsEventWithType(EventType::Action, name, item.item_id, road);
        else
            logFeedOperationEvent(EventType::Action, name, factsOf(item), "index", road);
    }
}
