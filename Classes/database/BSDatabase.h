#pragma once

#include "core/Database.h"
#include "database/IndexDataItem.h"

/// Documents/bs.db, where the home feed, the store's items and what the store's pages save are kept. Usable on any
/// thread. The items and the shelf are read and written by the store's BookRecords and Collections.
class BSDatabase {
public:
    static BSDatabase& sharedInstance();

    Database& connection() { return database_; }
    /// All of `work`'s changes, or none.
    bool transaction(const std::function<void()>& work);

    // ---- What the store's pages save

    bool storeBookDataWithKey(const QString& key, const QString& value);
    /// Empty when there is none.
    QString getBookValueWithKey(const QString& key);

    // ---- The home feed

    bool isItemExist(const QString& itemId);
    /// The day that an item is filed under; empty when it is not stored.
    QString dateOfItem(const QString& itemId);
    bool insertIndexDataItem(const IndexDataItem& item);
    /// Everything but whether it was viewed.
    bool updateIndexDataItem(const IndexDataItem& item);
    bool deleteIndexDataItem(const QString& itemId);
    bool updateItemToViewed(const QString& itemId);
    bool clearAllIndexData();

    /// The newest daily sentence. The header shows it, so the queries below leave it out.
    std::optional<IndexDataItem> getMostRecentlyIndexItem();
    /// In the order of arrival: cards, and for today the header's slides too.
    QList<IndexDataItem> queryIndexItemsAtDate(const QString& date);
    /// Cards only.
    QList<IndexDataItem> queryIndexItemsWithoutAdsAtDate(const QString& date);
    QList<IndexDataItem> queryIndexItems();
    /// The newest day; empty while nothing is stored.
    QString getMostRecentlyDataTime();
    QString getOldestDataTime();
    bool isDataExists(const QString& date);

    /// The server has answered for the day. Of its daily sentences `sentenceId`, if not empty, counts as the newest.
    bool noteWholeDay(const QString& date, const QString& sentenceId);
    /// The day has only items that came by themselves.
    bool notePartialDay(const QString& date);
    bool holdsWholeDay(const QString& date);

private:
    BSDatabase();
    QList<IndexDataItem> itemsOfDay(const QString& date, IndexDataItem::Type below);
    QList<IndexDataItem> itemsBelowHeader(const std::vector<Database::Row>& rows);

    Database database_;
};
