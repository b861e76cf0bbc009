/*
 * Keeps the stock, the purchases, the downloads and the favourites in memory and answers the
 * shop's requests from them. The API takes a JSON array of calls, finds the method of each by its
 * name and collects the answers in the same order. The catalogue is loaded when items or lists are
 * first asked for. Packages are built on demand and kept by id, version and trial, so the size and
 * checksum that a listing states belong to the very bytes that a full download of that version
 * delivers.
 */
#include "standin/protocols/StoreService.h"

#include "core/Json.h"
#include "standin/protocols/LoginService.h"
#include "standin/shop/Stock.h"

#include <QCryptographicHash>

namespace standin {
namespace {

using Kind = ShopItem::Kind;
using Result = std::optional<QJsonValue>;

constexpr int kBookType = 30;
constexpr int kCardType = 33;
constexpr int kListType = 37;
constexpr qint64 kOpeningDay = 1'717'200'000'000;
// The suffix makes the product 64 bits wide: 2,678,400,000 milliseconds are more than a 32-bit int
// can hold.
constexpr qint64 kMonth = 31LL * 24 * 3600 * 1000;
const QString kOwnBooks = "99";

QString amountText(double amount)
{
    return QString::number(amount, 'f', 2);
}

Reply picture(const Request& request)
{
    // The name is what remains without the folder and the last suffix: /carvile/pictures/shelf.png
    // asks for "shelf".
    const auto file = Stock::picture(QFileInfo(request.path).completeBaseName());
    return file ? Reply::file(request, *file, "image/png") : Reply::notFound();
}

// Empty names are left out, so there may be fewer addresses than names and their positions need
// not agree.
QJsonArray pictureUrls(const Request& request, const QStringList& names)
{
    QJsonArray urls;
    for (const QString& name : names) {
        if (!name.isEmpty())
            urls.append(StoreService::pictureUrl(request, name));
    }
    return urls;
}

QJsonObject metaOf(const ShopItem& item, const Request& request)
{
    // An item without a cover gets an empty coverHref, as at(0) of an empty array is undefined and
    // turns into an empty string. The original amount is null unless it is above zero. The update
    // time goes up by one month per version and starts over after twelve: version 14 gives 14 % 12
    // = 2 months after the opening day.
    return {{"title", item.title},
            {"author", item.author},
            {"type", item.kind == Kind::Card ? kCardType : kBookType},
            {"typeName", item.typeName},
            {"domain", item.kind == Kind::Account ? "公众号" : item.lists.value(0)},
            {"abstract", item.summary},
            {"abstractOneLine", item.summary},
            {"abstractHtml", item.description},
            {"orgFrom", item.press},
            {"coverHref", pictureUrls(request, {item.cover}).at(0).toString()},
            {"previewHrefs", pictureUrls(request, item.previews)},
            {"metaforshow", QJsonArray::fromStringList(item.facts)},
            {"sizeName", item.sizeName},
            {"sizeContent", item.sizeContent},
            {"amount", amountText(item.amount)},
            {"originAmount", item.originAmount > 0 ? QJsonValue(amountText(item.originAmount)) : QJsonValue()},
            {"is_serial", !item.parts.empty()},
            {"create_time", kOpeningDay},
            {"update_time", kOpeningDay + item.version % 12 * kMonth}};
}

} // namespace

StoreService::StoreService(StandIn& server) : server_(server)
{
    // The handlers hold `this`, so the service must stay at its address for as long as the server
    // may call them.
    server.route("/carvile/api", [this](const Request& request) { return api(request); });
    server.route("/carvile/act?m=home", [this](const Request& request) { return recommendations(request); });
    server.route("/carvile/downloadlib", [this](const Request& request) { return download(request); });
    server.route("/carvile/pictures/", picture);
    server.route("/carvile/updateNum",
                 [this](const Request&) { return Reply::json(QJsonObject{{"updateNum", qint64(items().size())}}); });
    addCatalogueMethods();
    addShelfMethods();
}

// ---- Stock

/// Most runs of the stand-in never enter the shop.
void StoreService::load()
{
    // The flag is set before the catalogue is fetched, so later calls return at once.
    if (std::exchange(loaded_, true))
        return;
    const Stock::Catalogue catalogue = Stock::catalogue();
    // The catalogue goes to the front, so items that were added before the first use come after
    // it, just like those added later.
    items_.insert(items_.begin(), catalogue.items.begin(), catalogue.items.end());
    lists_ += catalogue.lists;
}

void StoreService::add(ShopItem item)
{
    // Pointers to items are handed out by item() and items(). They survive this because a
    // std::list does not move its elements when it grows.
    items_.push_back(std::move(item));
}

void StoreService::addCategory(ShopList category)
{
    lists_.append(std::move(category));
}

int StoreService::addBooksOfFolder(const QString& folder)
{
    const std::vector<ShopItem> books = Stock::booksOfFolder(folder, kOwnBooks);
    items_.insert(items_.end(), books.begin(), books.end());
    // The category appears with the first folder that has books and is shared by further folders.
    // A folder without books adds none.
    if (!books.empty() && std::ranges::count(lists_, kOwnBooks, &ShopList::id) == 0)
        addCategory({kOwnBooks, "我的文件", "这台电脑上的书。"});
    return int(books.size());
}

void StoreService::addMethod(const QString& name, Method method)
{
    // A method that is added under a name already in use replaces the former one.
    methods_[name] = std::move(method);
}

StoreService::Items StoreService::items(const std::function<bool(const ShopItem&)>& wanted)
{
    load();
    Items found;
    // The pointers come in the order of the stock, which is what callers page through and what
    // stable sorting falls back on.
    for (const ShopItem& item : items_) {
        if (!wanted || wanted(item))
            found.push_back(&item);
    }
    return found;
}

ShopItem* StoreService::item(const QString& id)
{
    load();
    for (ShopItem& item : items_) {
        if (item.id == id)
            return &item;
        // Parts have ids of their own but are no entries of items_, so they are looked for within
        // their series. The first match wins.
        if (const auto part = std::ranges::find(item.parts, id, &ShopItem::id); part != item.parts.end())
            return &*part;
    }
    return nullptr;
}

const ShopItem& StoreService::wholeOf(const ShopItem& item)
{
    // Parts do not know their series, so the stock is searched for an item that lists this id
    // among its parts. The reference may be to the argument itself and is then valid no longer
    // than that.
    const Items series =
        items([&](const ShopItem& other) { return std::ranges::count(other.parts, item.id, &ShopItem::id) > 0; });
    return series.empty() ? item : *series.front();
}

const StoreService::Package& StoreService::packageOf(const ShopItem& item, bool trial)
{
    // The item is packed once per key, and later calls get the stored bytes. A change to an item
    // therefore reaches its package only with a new version. An item without a pack function gets
    // an empty package with an empty checksum.
    const auto [entry, isNew] = packages_.try_emplace({item.id, item.version, trial});
    Package& package = entry->second;
    if (isNew && item.pack) {
        package.bytes = item.pack(item, trial);
        package.md5 = QCryptographicHash::hash(package.bytes, QCryptographicHash::Md5).toHex();
    }
    return package;
}

// ---- Customers

QString StoreService::accountOf(const Request& request)
{
    return server_.with<LoginService>([&](LoginService& login) { return login.accountOf(request); });
}

StoreService::Items StoreService::downloadsOf(const QString& account)
{
    Items found;
    // Ids are stored rather than pointers, and value() adds no entry for an account that has
    // downloaded nothing.
    for (const QString& id : downloads_.value(account))
        found.push_back(item(id));
    return found;
}

// ---- Replies

QString StoreService::pictureUrl(const Request& request, const QString& name)
{
    return request.origin + "/carvile/pictures/" + name + ".png";
}

QJsonObject StoreService::libInfo(const ShopItem& item, const Request& request)
{
    // Size and checksum need the finished bytes, so merely listing an item packs it in full. For a
    // series this happens to the parts as well, through the recursion below.
    const Package& package = packageOf(item);
    QJsonObject info{{"id", item.id},
                     {"meta", metaOf(item, request)},
                     {"bought", hasBought(accountOf(request), item.id)},
                     {"recommReason", item.reason},
                     {"statistic", QJsonObject{{"size", package.bytes.size()},
                                               {"count", qint64(item.parts.size())},
                                               {"checksum", package.md5},
                                               {"version", item.version},
                                               {"vesion", item.version},
                                               {"avgrate", item.rating},
                                               {"ratecount", item.ratings}}}};
    QJsonArray parts;
    for (const ShopItem& part : item.parts)
        parts.append(libInfo(part, request));
    if (!parts.isEmpty())
        info["serial"] = parts;
    return info;
}

QJsonObject StoreService::listOf(const Items& items, const Request& request, const QJsonObject& params)
{
    const qint64 count = std::ssize(items);
    // A missing or negative start means the first item. Without "len" the page reaches to the end.
    const qint64 start = std::max<qint64>(0, Json::integer(params["start"]));
    const qint64 length = params.contains("len") ? Json::integer(params["len"]) : count;
    QJsonObject list{{"lib_count", count}};
    // Past the end the reply has the count but no "children" at all. An empty list asked for from
    // 0 does get an empty array.
    if (start > 0 && start >= count)
        return list;
    QJsonArray children;
    // Of 10 items, start 8 and length 6 give those at 8 and 9. Comparing the distance from the
    // start avoids adding start and length, a sum that could overflow.
    for (qint64 index = start; index < count && index - start < length; ++index)
        children.append(QJsonObject{{"type", "lib"}, {"lib_info", libInfo(*items[index], request)}});
    list["children"] = children;
    return list;
}

QJsonObject StoreService::listsReply(const Request& request, bool promoted)
{
    load();
    QJsonArray entries;
    for (const ShopList& list : lists_) {
        // A list with a picture is promoted, one without is a plain category, and each request
        // wants one of the two kinds. For the promoted ones, a list whose picture is empty is
        // skipped.
        if (list.picture.isEmpty() == promoted)
            continue;
        entries.append(
            QJsonObject{{"id", list.id},
                        {"cate", list.name},
                        {"description", list.description},
                        {"imageHrefs", pictureUrls(request, {list.picture})},
                        {"links", list.link.isEmpty() ? QJsonArray() : QJsonArray{request.origin + list.link}}});
    }
    return {{"cates", entries}};
}

void StoreService::addCatalogueMethods()
{
    addMethod("category", [this](const Request& request, const QJsonObject&) { return listsReply(request, false); });
    addMethod("topCate", [this](const Request& request, const QJsonObject&) { return listsReply(request, true); });
    addMethod("library", [this](const Request& request, const QJsonObject& params) {
        const ShopItem* found = item(Json::text(params["book"]));
        return found ? Result(libInfo(*found, request)) : std::nullopt;
    });
    addMethod("listlibs", [this](const Request& request, const QJsonObject& params) {
        const QString id = Json::text(params["domain"]);
        QJsonObject reply = listOf(items([&](const ShopItem& item) { return id.isEmpty() || item.lists.contains(id); }),
                                   request, params);
        const auto list = std::ranges::find(lists_, id, &ShopList::id);
        // An id that no list has is a failure, even if items name it. Without an id the whole
        // stock is listed, with no name or description.
        if (list == lists_.end())
            return id.isEmpty() ? Result(reply) : std::nullopt;
        reply["id"] = id;
        reply["name"] = list->name;
        reply["description"] = list->description;
        reply["imageHrefs"] = pictureUrls(request, {list->picture});
        return Result(reply);
    });
    addMethod("simiBook", [this](const Request& request, const QJsonObject& params) {
        const ShopItem* shown = item(Json::text(params["bookId"]));
        const auto isAlike = [&](const ShopItem& other) {
            // Alike are items with the same first list. The comparison of addresses keeps the
            // shown item out of its own suggestions, and an unknown id leads to an empty list, not
            // to a failure.
            return shown && &other != shown && other.lists.value(0) == shown->lists.value(0);
        };
        return listOf(items(isAlike), request, {{"len", 6}});
    });
    for (const char* name : {"top", "recommForNewUser"}) {
        addMethod(name, [this](const Request& request, const QJsonObject& params) {
            // Both names give the same answer: the items that have a reason, in the order of the
            // stock.
            return listOf(items([](const ShopItem& item) { return !item.reason.isEmpty(); }), request, params);
        });
    }
}

void StoreService::addShelfMethods()
{
    addMethod("favorlib", [this](const Request&, const QJsonObject& params) {
        const QString id = Json::text(params["book"]);
        if (!item(id))
            return Result();
        // Marking a book twice stores its id twice. That does not show in the list, which asks
        // only whether an id is contained, and taking the mark off removes all copies.
        favourites_[Json::text(params["device"])].append(id);
        return Result(QJsonObject());
    });
    addMethod("unfavorlib", [this](const Request&, const QJsonObject& params) {
        favourites_[Json::text(params["device"])].removeAll(Json::text(params["book"]));
        return QJsonObject();
    });
    addMethod("myfavorlibs", [this](const Request& request, const QJsonObject& params) {
        const QStringList ids = favourites_.value(Json::text(params["device"]));
        // The favourites come in the order of the stock, not in that of marking.
        return listOf(items([&](const ShopItem& item) { return ids.contains(item.id); }), request);
    });
}

Reply StoreService::api(const Request& request)
{
    const QJsonValue calls = Json::parse(request.query("m").toUtf8());
    if (!calls.isArray())
        return {.status = 400};
    QJsonArray answers;
    for (const QJsonValue& call : calls.toArray()) {
        // An unknown name yields an empty function, which counts as a failure just like a method
        // that answers nothing.
        const Method method = methods_.value(call[0].toString());
        const Result result = method ? method(request, call[1].toObject()) : std::nullopt;
        const QJsonObject status{{"code", result ? 0 : 1}, {"message", result ? "ok" : "not found"}};
        // Each call gets one pair of status and result, so answers can be matched by position. A
        // failed call has code 1 and an empty object, and the calls after it still run.
        answers.append(QJsonArray{status, result.value_or(QJsonObject())});
    }
    return Reply::json(answers);
}

Reply StoreService::recommendations(const Request& request)
{
    QJsonArray entries;
    for (const char* id : {"1001", "2001", "3002", "4001"}) {
        // An id that is not in the stock is passed over, while the entry for the list below is
        // there in any case.
        if (const ShopItem* book = item(id)) {
            entries.append(QJsonObject{{"title", book->title},
                                       {"bookId", book->id},
                                       {"coverHref_asapp", pictureUrl(request, book->cover)},
                                       {"appInfo", QJsonObject{{"type", kBookType}, {"desc", book->summary}}}});
        }
    }
    entries.append(QJsonObject{{"title", "编辑精选"},
                               {"coverHref_asapp", pictureUrl(request, "shelf")},
                               {"appInfo", QJsonObject{{"type", kListType}, {"list", 21}}}});
    return Reply::json(entries);
}

Reply StoreService::download(const Request& request)
{
    ShopItem* wanted = item(request.query("book"));
    if (!wanted || !wanted->pack)
        return Reply::notFound();
    const bool trial = request.query("mode") == "try";
    const QString account = accountOf(request);
    // Parts are not sold singly: price and purchase are looked up at the series. Trials and
    // whatever costs nothing need no purchase.
    const ShopItem& whole = wholeOf(*wanted);
    if (!trial && whole.amount > 0 && !hasBought(account, whole.id))
        return {.status = 403, .body = "Not bought"};

    // Former versions stay on offer: a download that was paused goes on with the one that it began.
    ShopItem edition = *wanted;
    // A version counts only if its package has been built. If version 3 is current and 2 was
    // packed before, sv=2 gets the stored bytes of 2. Without "sv", or with a version that was
    // never packed, the current one is sent.
    if (const int version = request.query("sv").toInt(); packages_.contains({wanted->id, version, trial}))
        edition.version = version;
    // Removing the id first keeps it in the list once, at the front as the newest.
    downloads_[account].removeAll(whole.id);
    downloads_[account].prepend(whole.id);
    // This comes after the copy was taken, so the present reply still has the old version and the
    // next look at the item finds the new one. Clearing the flag makes it happen once.
    if (std::exchange(wanted->isRevisedAfterDownload, false))
        ++wanted->version;
    return Reply::file(request, packageOf(edition, trial).bytes, "application/zip");
}

} // namespace standin
