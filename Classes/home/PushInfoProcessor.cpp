/*
 * Turns a pushed message into an opened item or page: the item is looked up by id in the feed of
 * its day, and the address serves when that fails.
 */
#include "home/PushInfoProcessor.h"

#include "core/Json.h"
#include "home/IndexContainerViewController.h"
#include "ui/screens/Toast.h"
#include "util/KLUtils.h"

void PushInfoProcessor::process(IndexContainerViewController& home, const QJsonObject& payload)
{
    const QString infoId = Json::text(payload["infoId"]);
    const QString url = Json::text(payload["url"]);
    if (infoId.isEmpty())
        return home.pushSimpleWebViewWithURL(url);

    const QString date = Json::text(payload["date"]);
    // A missing or impossible date, such as a 30th of February, falls back to today.
    const QString day = QDate::fromString(date, Qt::ISODate).isValid() ? date : KLUtils::getToday();
    Http::get(home, HomeFeed::indexProxyUrlWithDate(day, "push"), [=, &home](const Http::Response& response) {
        const auto answer = response.ok() ? FeedFormat::parseObjectFromJSON(response.body) : std::nullopt;
        // A failed answer counts as an empty list, so it reaches the address below. ClearById
        // entries can bear the same id but are not items to open.
        for (IndexDataItem item : answer ? answer->items : QList<IndexDataItem>()) {
            item.date = day;
            if (item.item_id == infoId && item.type != IndexDataItem::Type::ClearById)
                return home.processPushInfo(item);
        }
        if (url.isEmpty())
            Toast::show("这条消息暂时无法打开");
        else
            home.pushSimpleWebViewWithURL(url);
    });
}
