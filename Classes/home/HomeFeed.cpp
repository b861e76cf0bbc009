#include "home/HomeFeed.h"

#include "core/Clock.h"
#include "core/Reachability.h"
#include "core/Setting.h"
#include "database/BSDatabase.h"
#include "kit/widgets/RefreshTableHeaderView.h"
#include "settings/DictSettings.h"
#include "settings/Servers.h"
#include "stats/DictStatistics.h"
#include "stats/StatManager.h"
#include "ui/view/ImageCache.h"
#include "util/KLUtils.h"

namespace {

using Kind = IndexDataItem::Type;

/// The stored cards get this long to be seen before fresh ones replace them.
constexpr std::chrono::seconds kAutoRefreshDelay{3};
/// It is kept among the settings.
constexpr qint64 kLargestAppList = 256 << 10;
const Setting<QString> storedAppList{"kIndexAppDataItem"};

QString updateTypeOf(HomeFeed::Refresh kind)
{
    switch (kind) {
    case HomeFeed::Refresh::First: return "first";
    case HomeFeed::Refresh::Auto: return "auto";
    case HomeFeed::Refresh::PullDown: return "pulldown";
    case HomeFeed::Refresh::Background: break;
    }
    return "background";
}

QList<IndexDataItem> byWeight(QList<IndexDataItem> items)
{
    std::ranges::stable_sort(items, {}, &IndexDataItem::sortWeight);
    return items;
}

auto withId(const QString& itemId)
{
    return [itemId](const IndexDataItem& item) { return item.item_id == itemId; };
}

} // namespace

HomeFeed::HomeFeed(HomeFeedDelegate& delegate) : delegate_(delegate) {}

QUrl HomeFeed::indexProxyUrlWithDate(const QString& date, const QString& updateType)
{
    const QString preview = DictSettings::sharedInstance().debugMode() ? "&mode=preview" : "";
    return Servers::url(Server::Dictionary, "/infoline?apiversion=2&date=" + Percent::encode(date) + preview +
                                                "&client=mobile" + StatManager::sharedInstance().commonParam() +
                                                "&update=" + updateType);
}

const IndexDataItem& HomeFeed::at(int index) const
{
    return index < topItems_.size() ? topItems_[index] : items_[index - topItems_.size()];
}

// On the main thread, so that the window opens with its cards in place.
void HomeFeed::loadIfEmpty()
{
    if (!items_.isEmpty() || refreshing_)
        return;
    BSDatabase& database = BSDatabase::sharedInstance();
    if (const auto daily = database.getMostRecentlyIndexItem())
        delegate_.feedDidFindHeaderItem(*daily);
    topItems_ = FeedStore::topItems();
    currentRequestDate_ = database.getMostRecentlyDataTime();
    for (const IndexDataItem& item : byWeight(database.queryIndexItemsAtDate(currentRequestDate_))) {
        if (item.isFrame())
            delegate_.feedDidFindHeaderItem(item);
        else
            items_.append(item);
    }

    if (Reachability::isConnected() && DictSettings::sharedInstance().autoUpdateHomepage())
        autoRefresh_.start(items_.isEmpty() ? std::chrono::seconds(0) : kAutoRefreshDelay,
                           [this] { refresh(Refresh::Auto); });
    else if (items_.isEmpty())
        refresh(Refresh::First);
    placeAppCard();
    delegate_.feedDidChangeCards();
}

void HomeFeed::clearCache()
{
    refresh_.renewLifetime();
    lifetime_.renewLifetime();
    autoRefresh_.stop();
    endRefresh({});
    endLoadingOlder();
    storedAppList.clear();
    const auto startAgain = [] { return FeedStore::clear() && FeedStore::addPackagedFeed(); };
    queue_.run(lifetime_, startAgain, [this](bool) {
        forgetCards();
        delegate_.feedDidChangeCards();
        loadIfEmpty();
    });
}

// ---- The server and the store

void HomeFeed::request(Owner owner, const QString& day, const QString& updateType,
                       std::function<void(const FeedFormat::Answer&)> answered, std::function<void()> failed)
{
    updateType_ = updateType;
    Http::get(owner, indexProxyUrlWithDate(day, updateType), [=, this](const Http::Response& response) {
        if (response.ok() && owner == refresh_)
            delegate_.feedDidReceive(response.body);
        const auto answer = response.ok() ? FeedFormat::parseObjectFromJSON(response.body) : std::nullopt;
        answer ? answered(*answer) : failed();
    });
}

void HomeFeed::store(Owner owner, const FeedFormat::Answer& answer, const QString& day, FeedStore::Clearing clearing,
                     std::function<void(const Day&)> done)
{
    const auto merge = [=] {
        return Day{FeedStore::merge(answer, day, clearing),
                   BSDatabase::sharedInstance().queryIndexItemsWithoutAdsAtDate(day), FeedStore::topItems()};
    };
    queue_.run(owner, merge, std::move(done));
}

// ---- Today

void HomeFeed::refresh(Refresh kind)
{
    if (refreshing_ && kind != Refresh::PullDown)
        return;
    autoRefresh_.stop();
    refresh_.renewLifetime();
    refreshing_ = true;
    if (kind == Refresh::Auto)
        DictStatistics::logBasicEventWithType(EventType::Action, "index_infoline_query");
    if (kind == Refresh::PullDown)
        DictStatistics::logBasicEventWithType(EventType::Action, "index_update_bypull");
    if (kind == Refresh::PullDown || kind == Refresh::First)
        delegate_.feedHasNotice("正在加载...");

    const QString today = KLUtils::getToday();
    const auto answered = [=, this](FeedFormat::Answer answer) {
        if (kind == Refresh::Background)
            answer.items = byWeight(answer.items);
        const auto clearing = kind == Refresh::Background ? FeedStore::Clearing::Ignored : FeedStore::Clearing::Obeyed;
        store(refresh_, answer, today, clearing, [=, this](const Day& stored) {
            stored.merge.stored ? showToday(kind, today, answer, stored) : failRefresh(kind);
        });
    };
    request(refresh_, today, updateTypeOf(kind), answered, [=, this] { failRefresh(kind); });
}

void HomeFeed::followServer()
{
    if (refreshing_) {
        refresh_.renewLifetime();
        endRefresh({});
    }
    if (Servers::isConfigured())
        refresh(Refresh::Auto);
}

void HomeFeed::showToday(Refresh kind, const QString& today, const FeedFormat::Answer& answer, const Day& stored)
{
    currentRequestDate_ = today;
    topItems_ = stored.top;
    if (stored.merge.cleared) {
        ImageCache::shared().clear();
        forgetCards();
    } else if (!answer.items.isEmpty()) {
        items_ = byWeight(stored.cards);
        feedHeader(answer.items, today);
        placeAppCard();
    }
    delegate_.feedDidChangeCards();

    if (kind != Refresh::Background) {
        RefreshTableHeaderView::lastRefresh.set(Clock::now());
        fetchAppAds();
    }
    const int count = stored.merge.newItems;
    const QString notice = count > 0 ? QString("加载了%1条信息").arg(count) : "没有新信息，已经是最新的了";
    endRefresh(kind == Refresh::PullDown ? notice : QString());
}

void HomeFeed::feedHeader(const QList<IndexDataItem>& items, const QString& day)
{
    bool hasDaily = false;
    for (IndexDataItem item : items) {
        item.date = day;
        if (item.isFrame() || (item.type == Kind::Daily && !std::exchange(hasDaily, true)))
            delegate_.feedDidFindHeaderItem(item);
    }
}

void HomeFeed::failRefresh(Refresh kind)
{
    if (kind != Refresh::PullDown && kind != Refresh::First)
        return endRefresh({});
    endRefresh(Servers::isConfigured() ? "首页更新失败,请稍后重试" : "还没有设置服务器，首页暂时不会更新");
}

void HomeFeed::endRefresh(const QString& notice)
{
    refreshing_ = false;
    delegate_.feedDidEndRefreshing();
    if (!notice.isEmpty())
        delegate_.feedHasNotice(notice);
}

// ---- Older days

void HomeFeed::loadOlder()
{
    if (std::exchange(loadingOlder_, true))
        return;
    DictStatistics::logBasicEventWithType(EventType::Action, "index_infoline_query");
    const QString day = dayBeforeOldest();
    const auto answered = [=, this](const FeedFormat::Answer& answer) {
        store(lifetime_, answer, day, FeedStore::Clearing::Ignored, [=, this](const Day& stored) {
            if (!stored.merge.stored)
                return endLoadingOlder();
            topItems_ = stored.top;
            for (const IndexDataItem& item : answer.items) {
                if (item.type == Kind::ClearById)
                    items_.removeIf(withId(item.item_id));
            }
            appendOlder(day, stored.cards);
        });
    };
    const auto read = [day] {
        BSDatabase& database = BSDatabase::sharedInstance();
        return database.holdsWholeDay(day) ? std::optional(database.queryIndexItemsWithoutAdsAtDate(day))
                                           : std::nullopt;
    };
    queue_.run(lifetime_, read, [=, this](const std::optional<QList<IndexDataItem>>& cards) {
        if (cards)
            appendOlder(day, *cards);
        else
            request(lifetime_, day, "pullup", answered, [this] { endLoadingOlder(); });
    });
}

QString HomeFeed::dayBeforeOldest() const
{
    const QString day = KLUtils::getNextDate(currentRequestDate_);
    return day.isEmpty() ? KLUtils::getToday() : day;
}

void HomeFeed::appendOlder(const QString& day, const QList<IndexDataItem>& cards)
{
    // A refresh may have taken the list back to today meanwhile. Then the day waits in the store for its turn.
    if (day == dayBeforeOldest()) {
        currentRequestDate_ = day;
        for (const IndexDataItem& card : cards) {
            if (std::ranges::none_of(items_, withId(card.item_id)))
                items_.append(card);
        }
    }
    delegate_.feedDidChangeCards();
    endLoadingOlder();
}

void HomeFeed::endLoadingOlder()
{
    loadingOlder_ = false;
    delegate_.feedDidEndLoadingOlder();
}

// ---- Single cards

void HomeFeed::forgetCards()
{
    items_.clear();
    topItems_.clear();
    delegate_.feedDidClear();
}

void HomeFeed::markShown(int index)
{
    IndexDataItem& item = index < topItems_.size() ? topItems_[index] : items_[index - topItems_.size()];
    item.tag = static_cast<int>(Clock::seconds());
}

void HomeFeed::markViewed(const QString& itemId)
{
    for (QList<IndexDataItem>* list : {&topItems_, &items_}) {
        for (IndexDataItem& item : *list)
            item.isViewed |= item.item_id == itemId;
    }
    queue_.post([itemId] { BSDatabase::sharedInstance().updateItemToViewed(itemId); });
}

void HomeFeed::addPushed(IndexDataItem item)
{
    item.isViewed = true;
    items_.removeIf(withId(item.item_id));
    items_.prepend(item);
    queue_.post([item] { FeedStore::addPushed(item); });
    markViewed(item.item_id);
    delegate_.feedDidChangeCards();
}

void HomeFeed::fetchAppAds()
{
    const QUrl url = Servers::url(Server::Dictionary,
                                  "/appapi/applist?src=kemlin" + StatManager::sharedInstance().getDictCommonPara() +
                                      "&abtest=" + Percent::encode(DictSettings::sharedInstance().abTest()));
    Http::send(refresh_, {.url = url, .maxBytes = kLargestAppList}, [this](const Http::Response& response) {
        if (response.ok() && FeedFormat::parseAppList(response.body))
            storedAppList.set(response.text());
        const QList<IndexDataItem> before = items_;
        placeAppCard();
        if (items_ != before)
            delegate_.feedDidChangeCards();
    });
}

void HomeFeed::placeAppCard()
{
    items_.removeIf([](const IndexDataItem& item) { return item.type == Kind::App; });
    const auto apps = FeedFormat::parseAppList(storedAppList().toUtf8());
    if (apps && !apps->isEmpty() && apps->first().position >= 0)
        items_.insert(std::min<qsizetype>(apps->first().position, items_.size()), apps->first().item);
}
