#pragma once

#include "stats/ClientEvent.h"

/// The one way to record a usage event. Callable from any thread; nothing waits.
///
/// `desc` is the event's name. A text left out or given as `{}` is absent from the event. Times are in seconds and are
/// recorded as whole milliseconds.
namespace DictStatistics {

enum class Road { Stored, Instant };

/// What an event tells of an item of the home feed.
struct FeedItem {
    QString infoId;
    QString style;
    int tag = 0;
    std::optional<int> version;
    QString url;
    QString title;
};

void logBasicEventWithType(EventType type, const QString& desc, const QString& value = {});
void logBasicEventWithBookId(EventType type, const QString& desc, const QString& bookId);
void logBasicEventWithInfoId(EventType type, const QString& desc, const QString& infoId);
void logBasicQueryEvent(const QString& query, const QString& desc, const QString& value = {});

void logBasicTimingEventWithType(EventType type, double seconds, const QString& desc, const QString& value = {},
                                 const QString& extra = {});
void logBasicTimingEventWithInfoId(EventType type, double seconds, const QString& desc, const QString& infoId);
void logBasicTimingQueryEventWithType(EventType type, const QString& query, double seconds, const QString& desc,
                                      const QString& value = {}, const QString& extra = {});

/// Starts a measurement that another screen ends. One that was never ended is dropped.
void beginTimingEvent(const QString& desc);
void endTimingEvent();

// Home feed
void logFeedOperationEvent(EventType type, const QString& desc, const FeedItem& item, const QString& operationType,
                           Road road = Road::Stored);
void logFeedUpdateEvent(EventType type, const QString& desc, const FeedItem& item, const QString& updateType,
                        Road road = Road::Stored);

// Ads
void logAppAdsEventWithType(EventType type, const QString& desc, const QString& app, Road road = Road::Stored);
void logBasicBannerAdClickEvent(const QString& value, const QString& tab);
void logBasicBannerAdCloseEvent(const QString& tab);
void logBasicADUrlDirectionEvent(const QString& infoId, const QString& url);

// Account, wordbook, pronunciation
void logLoginDoneEventFrom(const QString& from);
void logWordBookSyncNumEvent(int count);
void logPronunciationVoteEvent(EventType type, const QString& desc, const QString& lang, const QString& sex,
                               const QString& country, int vote);

// Store and reader
void logBasicCarvileEventWithType(EventType type, const QString& desc, const QString& value = {},
                                  const QString& url = {}, double seconds = 0);
void logBasicCarvileBookInnerWithType(EventType type, const QString& bookId, const QString& name, const QString& value);

} // namespace DictStatistics
