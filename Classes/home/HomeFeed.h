#pragma once

#include "core/Http.h"
#include "core/SerialQueue.h"
#include "home/FeedStore.h"

class HomeFeedDelegate {
public:
    virtual ~HomeFeedDelegate() = default;

    virtual void feedDidChangeCards() {}
    /// A daily sentence or a slide, for the header.
    virtual void feedDidFindHeaderItem(const IndexDataItem&) {}
    virtual void feedDidClear() {}
    /// The server's answer to a refresh, as it came: it carries more than cards.
    virtual void feedDidReceive(const QByteArray& answer) {}
    virtual void feedDidEndRefreshing() {}
    virtual void feedDidEndLoadingOlder() {}
    /// Something to tell the user, who asked.
    virtual void feedHasNotice(const QString& text) {}
};

/// The cards of the home screen, and the traffic with the store and the server that fills them. Main thread.
///
/// An answer is filed under the day that was asked for, whenever it comes.
class HomeFeed {
public:
    enum class Refresh { First, Auto, PullDown, Background };

    explicit HomeFeed(HomeFeedDelegate& delegate);

    /// The feed's address for a day; empty when no server is set.
    static QUrl indexProxyUrlWithDate(const QString& date, const QString& updateType);

    /// The pinned cards, then the days from the newest back.
    int count() const { return static_cast<int>(topItems_.size() + items_.size()); }
    const IndexDataItem& at(int index) const;
    /// The kind of the last request, for the statistics.
    const QString& updateType() const { return updateType_; }

    /// Shows the newest stored day unless there are cards already, and then sees to fresh ones.
    void loadIfEmpty();
    /// Asks for today's cards. A refresh that the user asked for replaces one that is under way; others give way.
    void refresh(Refresh kind);
    /// Begins anew with the server that is set now. Without one, the cards stay as they are.
    void followServer();
    /// Adds the day before the oldest that is shown, from the store or else from the server.
    void loadOlder();
    /// Forgets all that was fetched, and starts again from the packaged feed.
    void clearCache();

    /// Notes the time at which a card came into sight.
    void markShown(int index);
    void markViewed(const QString& itemId);
    /// Puts a pushed item first, as viewed.
    void addPushed(IndexDataItem item);

private:
    /// A merge, and what the store holds afterwards.
    struct Day {
        FeedStore::Merge merge;
        QList<IndexDataItem> cards;
        QList<IndexDataItem> top;
    };

    void request(Owner owner, const QString& day, const QString& updateType,
                 std::function<void(const FeedFormat::Answer&)> answered, std::function<void()> failed);
    void store(Owner owner, const FeedFormat::Answer& answer, const QString& day, FeedStore::Clearing clearing,
               std::function<void(const Day&)> done);
    void showToday(Refresh kind, const QString& today, const FeedFormat::Answer& answer, const Day& stored);
    void feedHeader(const QList<IndexDataItem>& items, const QString& day);
    void failRefresh(Refresh kind);
    void endRefresh(const QString& notice);
    QString dayBeforeOldest() const;
    void appendOlder(const QString& day, const QList<IndexDataItem>& cards);
    void endLoadingOlder();
    void forgetCards();
    void fetchAppAds();
    void placeAppCard();

    HomeFeedDelegate& delegate_;
    QList<IndexDataItem> topItems_;
    QList<IndexDataItem> items_;
    /// The oldest day that `items_` has reached.
    QString currentRequestDate_;
    QString updateType_ = "none";
    bool refreshing_ = false;
    bool loadingOlder_ = false;
    /// Keeps the store's changes in order, and off the main thread.
    SerialQueue queue_{"feed"};
    Timer autoRefresh_;
    Lifetime refresh_;
    Lifetime lifetime_;
};
