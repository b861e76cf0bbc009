#include "home/FeedStore.h"

#include "core/Paths.h"
#include "core/PropertyList.h"
#include "database/BSDatabase.h"
#include "util/KLUtils.h"

namespace {

using Type = IndexDataItem::Type;

QString topInfoFilePath()
{
    return Paths::documents("top_info.plist");
}

bool isOrder(const IndexDataItem& item)
{
    return item.type == Type::Clear || item.type == Type::ClearById;
}

/// A property list cannot hold a null.
QVariant withoutNulls(const QJsonValue& value)
{
    if (value.isArray()) {
        QVariantList list;
        for (const QJsonValue& element : value.toArray())
            list.append(withoutNulls(element));
        return list;
    }
    if (value.isObject()) {
        QVariantMap map;
        for (const QString& key : value.toObject().keys())
            map.insert(key, withoutNulls(value[key]));
        return map;
    }
    return value.isNull() ? QVariant() : value.toVariant();
}

} // namespace

FeedStore::Merge FeedStore::merge(const FeedFormat::Answer& answer, const QString& day, Clearing clearing)
{
    if (clearing == Clearing::Obeyed && std::ranges::count(answer.items, Type::Clear, &IndexDataItem::type) > 0) {
        const bool cleared = clear();
        return {.stored = cleared, .cleared = cleared};
    }

    BSDatabase& database = BSDatabase::sharedInstance();
    const QString today = KLUtils::getToday();
    Merge merge;
    merge.stored = database.transaction([&] {
        for (IndexDataItem item : answer.items) {
            const QString filedUnder = database.dateOfItem(item.item_id);
            item.date = filedUnder <= today ? std::max(filedUnder, day) : day;
            if (item.type == Type::ClearById)
                database.deleteIndexDataItem(item.item_id);
            else if (isOrder(item))
                continue;
            else if (database.isItemExist(item.item_id))
                database.updateIndexDataItem(item);
            else
                merge.newItems += database.insertIndexDataItem(item);
        }
        const auto sentence = std::ranges::find(answer.items, Type::Daily, &IndexDataItem::type);
        database.noteWholeDay(day, sentence == answer.items.end() ? QString() : sentence->item_id);
    });
    if (merge.stored && answer.top)
        PropertyList::write(topInfoFilePath(), withoutNulls(*answer.top));
    return merge;
}

bool FeedStore::addMissing(const QList<IndexDataItem>& items)
{
    BSDatabase& database = BSDatabase::sharedInstance();
    return database.transaction([&] {
        for (const IndexDataItem& item : items) {
            if (!isOrder(item) && !database.isItemExist(item.item_id))
                database.insertIndexDataItem(item);
        }
    });
}

bool FeedStore::addPushed(const IndexDataItem& item)
{
    BSDatabase& database = BSDatabase::sharedInstance();
    return database.transaction([&] {
        if (!database.isDataExists(item.date))
            database.notePartialDay(item.date);
        addMissing({item});
    });
}

QList<IndexDataItem> FeedStore::topItems()
{
    QList<IndexDataItem> items;
    for (const QVariant& entry : PropertyList::read(topInfoFilePath()).toList()) {
        if (const auto item = FeedFormat::parseItem(QJsonValue::fromVariant(entry)); item && !isOrder(*item))
            items.append(*item);
    }
    return items;
}

bool FeedStore::addPackagedFeed()
{
    const auto feed = FeedFormat::parseObjectFromJSON(Files::read(Paths::resources("default_index_data")).value_or(""));
    return feed && addMissing(feed->items);
}

bool FeedStore::clear()
{
    return BSDatabase::sharedInstance().clearAllIndexData() && Files::remove(topInfoFilePath());
}
