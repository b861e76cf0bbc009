/*
 * Ranks the store's items against a query and offers the outcome in two ways: as titles at the
 * suggestion route and as a page of items through the API method "search". Both use the same
 * ranking, so what is suggested for a query is the top of its results. The handlers keep the
 * store's address, so the store must outlive them.
 */
#include "standin/protocols/ShopSearchService.h"

#include "core/Json.h"
#include "standin/protocols/StoreService.h"

namespace standin {
namespace {

constexpr qsizetype kMostSuggestions = 8;

/// 0 for no match; the more, the better.
int relevance(const ShopItem& item, const QString& query)
{
    const auto has = [&query](const QString& text) { return text.contains(query, Qt::CaseInsensitive); };
    if (item.title.compare(query, Qt::CaseInsensitive) == 0)
        return 3;
    return has(item.title) ? 2 : has(item.author) || has(item.summary) ? 1 : 0;
}

StoreService::Items search(StoreService& store, const QString& text)
{
    const QString query = text.trimmed();
    // Any text contains the empty one, so without the first test a blank query would match the
    // whole stock.
    auto found = store.items([&](const ShopItem& item) { return !query.isEmpty() && relevance(item, query) > 0; });
    // Items of equal relevance stay in the order of the stock.
    std::ranges::stable_sort(found, std::greater(), [&](const ShopItem* item) { return relevance(*item, query); });
    return found;
}

Reply suggest(StoreService& store, const QString& query)
{
    const auto isHot = [](const ShopItem& item) { return !item.reason.isEmpty(); };
    QJsonArray titles;
    // Without a query, the items that carry a reason are suggested instead of matches.
    for (const ShopItem* item : query.isEmpty() ? store.items(isHot) : search(store, query)) {
        if (titles.size() < kMostSuggestions)
            titles.append(QJsonObject{{"title", item->title}});
    }
    return Reply::json(titles);
}

} // namespace

ShopSearchService::ShopSearchService(StandIn& server)
{
    StoreService* store = server.with<StoreService>([](StoreService& service) { return &service; });
    server.route("/carvile/act?m=suggest",
                 [store](const Request& request) { return suggest(*store, request.query("q")); });
    store->addMethod("search", [store](const Request& request, const QJsonObject& params) {
        return store->listOf(search(*store, Json::text(params["q"])), request, params);
    });
}

} // namespace standin
