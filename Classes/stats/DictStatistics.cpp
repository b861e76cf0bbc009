#include "stats/DictStatistics.h"

#include "core/Clock.h"
#include "stats/ClientEventLogger.h"

namespace DictStatistics {

namespace {

struct PendingTiming {
    std::mutex mutex;
    std::optional<ClientEvent> event;
    qint64 startedAt = 0;
};

PendingTiming& pendingTiming()
{
    static auto* const shared = new PendingTiming;
    return *shared;
}

qint64 milliseconds(double seconds)
{
    constexpr double kLongest = 1e15;
    return seconds > 0 ? qint64(std::min(seconds * 1000, kLongest)) : 0;
}

void record(const ClientEvent& event, Road road = Road::Stored)
{
    if (road == Road::Instant)
        ClientEventLogger::sharedInstance().postInstant(event);
    else
        ClientEventLogger::sharedInstance().logEvent(event);
}

ClientEvent feedEvent(EventType type, const QString& desc, const FeedItem& item)
{
    return ClientEvent(type, desc)
        .addExtraInfo("infoid", item.infoId)
        .addExtraInfo("style", item.style)
        .addExtraInfo("tag", QString::number(item.tag))
        .addExtraInfo("version", item.version ? QString::number(*item.version) : QString())
        .addExtraInfo("url", item.url)
        .addExtraInfo("title", item.title);
}

} // namespace

void logBasicEventWithType(EventType type, const QString& desc, const QString& value)
{
    record(ClientEvent(type, desc).addExtraInfo("type", value));
}

void logBasicEventWithBookId(EventType type, const QString& desc, const QString& bookId)
{
    record(ClientEvent(type, desc).addExtraInfo("bookid", bookId));
}

void logBasicEventWithInfoId(EventType type, const QString& desc, const QString& infoId)
{
    record(ClientEvent(type, desc).addExtraInfo("infoid", infoId));
}

void logBasicQueryEvent(const QString& query, const QString& desc, const QString& value)
{
    record(ClientEvent(EventType::Action, desc).addExtraInfo("type", value).addExtraInfo("q", query));
}

void logBasicTimingEventWithType(EventType type, double seconds, const QString& desc, const QString& value,
                                 const QString& extra)
{
    logBasicTimingQueryEventWithType(type, {}, seconds, desc, value, extra);
}

void logBasicTimingEventWithInfoId(EventType type, double seconds, const QString& desc, const QString& infoId)
{
    record(ClientEvent(type, desc).addExtraInfo("duration", milliseconds(seconds)).addExtraInfo("infoid", infoId));
}

void logBasicTimingQueryEventWithType(EventType type, const QString& query, double seconds, const QString& desc,
                                      const QString& value, const QString& extra)
{
    record(ClientEvent(type, desc)
               .addExtraInfo("type", value)
               .addExtraInfo("duration", milliseconds(seconds))
               .addExtraInfo("des", extra)
               .addExtraInfo("q", query));
}

void beginTimingEvent(const QString& desc)
{
    auto& pending = pendingTiming();
    const std::lock_guard lock(pending.mutex);
    pending.event.emplace(EventType::Other, desc);
    pending.startedAt = Clock::milliseconds();
}

void endTimingEvent()
{
    auto& pending = pendingTiming();
    const std::lock_guard lock(pending.mutex);
    if (auto event = std::exchange(pending.event, std::nullopt))
        record(event->addExtraInfo("duration", std::max<qint64>(0, Clock::milliseconds() - pending.startedAt)));
}

void logFeedOperationEvent(EventType type, const QString& desc, const FeedItem& item, const QString& operationType,
                           Road road)
{
    record(feedEvent(type, desc, item).addExtraInfo("type", operationType), road);
}

void logFeedUpdateEvent(EventType type, const QString& desc, const FeedItem& item, const QString& updateType, Road road)
{
    record(feedEvent(type, desc, item).addExtraInfo("update", updateType), road);
}

void logAppAdsEventWithType(EventType type, const QString& desc, const QString& app, Road road)
{
    record(ClientEvent(type, desc).addExtraInfo("app", app), road);
}

void logBasicBannerAdClickEvent(const QString& value, const QString& tab)
{
    record(ClientEvent(EventType::Action, "index_banner_click").addExtraInfo("type", value).addExtraInfo("tab", tab));
}

void logBasicBannerAdCloseEvent(const QString& tab)
{
    record(ClientEvent(EventType::Action, "ad_close").addExtraInfo("tab", tab));
}

void logBasicADUrlDirectionEvent(const QString& infoId, const QString& url)
{
    record(ClientEvent(EventType::Action, "info_ad_direct").addExtraInfo("infoid", infoId).addExtraInfo("direct", url));
}

void logLoginDoneEventFrom(const QString& from)
{
    record(ClientEvent(EventType::Action, "login_done").addExtraInfo("from", from));
}

void logWordBookSyncNumEvent(int count)
{
    record(ClientEvent(EventType::Action, "wordbook_sync_words").addExtraInfo("count", count));
}

void logPronunciationVoteEvent(EventType type, const QString& desc, const QString& lang, const QString& sex,
                               const QString& country, int vote)
{
    record(ClientEvent(type, desc)
               .addExtraInfo("lang", lang)
               .addExtraInfo("sex", sex)
               .addExtraInfo("country", country)
               .addExtraInfo("vote", vote));
}

void logBasicCarvileEventWithType(EventType type, const QString& desc, const QString& value, const QString& url,
                                  double seconds)
{
    ClientEvent event(type, desc);
    event.addExtraInfo("type", value).addExtraInfo("des", url);
    if (seconds > 0)
        event.addExtraInfo("duration", milliseconds(seconds));
    record(event);
}

void logBasicCarvileBookInnerWithType(EventType type, const QString& bookId, const QString& name, const QString& value)
{
    record(ClientEvent(type, name)
               .addExtraInfo("bookId", bookId)
               .addExtraInfo("actionDesc", name)
               .addExtraInfo("actionValue", value));
}

} // namespace DictStatistics
