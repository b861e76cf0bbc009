/*
 * Resolves links into the store by asking the server what they name, then pushes a page on the
 * asking screen's stack. `open` reads an id from the link and picks the item or the list; both
 * ways go through `ask`, which owns the waiting toast, the failure toast and the check that the
 * screen is still in front. A link without a usable id ends in a toast and sends no request.
 */
#include "store/parts/StoreLinks.h"

#include "core/Json.h"
#include "kit/browser/KemlinSimpleWebviewController.h"
#include "stats/DictStatistics.h"
#include "store/list/BSBookListViewController.h"
#include "store/parts/StoreFailure.h"
#include "store/parts/StoreItem.h"
#include "ui/screens/Toast.h"

#include <QUrlQuery>

using namespace std::chrono_literals;

namespace StoreLinks {
namespace {

/// Everything after the marker, which is the last of these that occurs.
QString libraryId(const QString& link)
{
    QString id;
    for (const char* marker : {"://book?id=", "://book/?id=", "carvile/detail?id=", "carvile/podcast?podcast_id=",
                               "carvile/itemlist?id=", "carvile/listdetail?id="}) {
        if (link.contains(marker))
            id = link.section(marker, 1);
    }
    return Percent::decode(id).value_or(QString());
}

/// `show` runs only while `from` is still in front: of two quick taps, the first one's page stays.
void ask(ViewController& from, const BSRequestMethod& method, std::function<void(const QJsonValue&)> show)
{
    // `waiting` spans the time until the reply, or until `from` ends if that comes first; the hook
    // sees to the second case. Its end cancels the toast that is still due, or hides the one on
    // show. A reply after 100 ms therefore shows no toast at all.
    const auto waiting = std::make_shared<Lifetime>();
    const Owner::Hook hook = Owner(from).whenEnded([waiting] { waiting->endLifetime(); });
    MainQueue::after(*waiting, 300ms, [waiting = Owner(*waiting)] {
        Toast::showActivity("正在加载");
        waiting.whenEnded(Toast::hideActivity);
    });
    StoreClient::call(from, method, [&from, waiting, hook, show](const StoreReply& reply) {
        Owner(from).forget(hook);
        waiting->endLifetime();
        // Failures are dropped here too, so no toast about an old request appears over another
        // screen.
        if (!from.isActive())
            return;
        if (reply.value.isObject())
            show(reply.value);
        else
            Toast::show(describeStoreFailure(reply), Toast::kLasting);
    });
}

void openItem(ViewController& from, const QString& id)
{
    askForItem(from, id, [&from](const BSMsgLibInfo& info) {
        openStoreItem(from, info);
        DictStatistics::logBasicCarvileEventWithType(EventType::Action, "listtoBookinfo", {}, info.id());
    });
}

void openList(ViewController& from, const QString& id)
{
    // Only the list's own particulars are read from this reply: id, name, description and first
    // picture.
    ask(from, {"listlibs", {{"start", 0}, {"len", 0}, {"domain", id}}}, [&from](const QJsonValue& list) {
        const BookListing listing{.bookCategory = Json::text(list["id"]),
                                  .navigationTitle = Json::text(list["name"]),
                                  .bookDescription = Json::text(list["description"]),
                                  .imageHrefs = Json::text(list["imageHrefs"][0])};
        from.navigationController()->push(makeScreen<BSBookListViewController>(listing));
        DictStatistics::logBasicCarvileEventWithType(EventType::Action, "listtoBookListinfo", {}, listing.bookCategory);
    });
}

} // namespace

void askForItem(ViewController& from, const QString& id, std::function<void(const BSMsgLibInfo&)> take)
{
    ask(from, BSRequestMethodFactory::requestMethodOfLibrary(id),
        [take](const QJsonValue& result) { take(BSMsgLibInfo(result)); });
}

void open(ViewController& from, const QUrl& link)
{
    // Fully encoded, because `libraryId` searches this text and decodes the id itself.
    const QString text = link.toString(QUrl::FullyEncoded);
    // A feed card names an item with every kind of link, this one too.
    if (text.contains("carvile/itemlist?") && dynamic_cast<KemlinSimpleWebviewController*>(&from)) {
        // In the browser such a link names a list. From any other screen the same link falls to
        // the branch below, where its id is taken for an item's.
        if (const QString id = QUrlQuery(link).queryItemValue("id", QUrl::FullyDecoded); !id.isEmpty())
            return openList(from, id);
    } else if (const QString id = libraryId(text); Book::isUsableId(id)) {
        return openItem(from, id);
    }
    Toast::show("无法打开这个链接");
}

} // namespace StoreLinks
