#include "storecore/protocol/StoreClient.h"

#include "core/Http.h"
#include "core/Json.h"
#include "core/MainQueue.h"
#include "storecore/model/BSResponseObject.h"

namespace StoreClient {
namespace {

using Failure = StoreReply::Failure;

constexpr qint64 kLargestReply = 4 << 20;
/// The request's own time-out counts silence only, which a reply that drips for ever never reaches.
constexpr std::chrono::seconds kLongestReply{30};

void fetch(Owner owner, const QUrl& url, std::function<QJsonValue(const Http::Response&)> read, Done done)
{
    const auto request = std::make_shared<Lifetime>();
    const Owner::Hook hook = owner.whenEnded([request] { request->endLifetime(); });
    const auto finish = [=](const StoreReply& reply) {
        request->endLifetime();
        owner.forget(hook);
        done(reply);
    };
    MainQueue::after(*request, kLongestReply, [finish] { finish({Failure::Network}); });
    Http::send(*request, {.url = url, .maxBytes = kLargestReply}, [=](const Http::Response& response) {
        if (!response.ok())
            return finish({response.error == Http::Error::NoServer ? Failure::NoServer : Failure::Network});
        const QJsonValue value = read(response);
        finish({value.isUndefined() ? Failure::Unreadable : Failure::None, value});
    });
}

/// One [status, result] pair of the API's reply.
StoreReply resultOf(const QJsonValue& pair)
{
    if (!pair[0].isObject())
        return {Failure::Unreadable};
    if (!BSMsgApiStatus(pair[0]).apiExecutedSuccesfully())
        return {Failure::Refused};
    return {pair[1].isUndefined() ? Failure::Unreadable : Failure::None, pair[1]};
}

} // namespace

void call(Owner owner, const BSRequestMethod& method, Done done, BSUtils::Host host)
{
    getJson(owner, BSUtils::apiRequestURLwithMethod(method, host),
            [done](const StoreReply& reply) { done(reply ? resultOf(reply.value[0]) : reply); });
}

void callAll(Owner owner, const QList<BSRequestMethod>& methods, Done done)
{
    getJson(owner, BSUtils::apiRequestURLwithMethods(methods), [done](const StoreReply& reply) {
        if (!reply.value.isArray())
            return done({reply ? Failure::Unreadable : reply.failure});
        QJsonArray results;
        for (const QJsonValue& pair : reply.value.toArray()) {
            if (const StoreReply result = resultOf(pair))
                results.append(result.value);
        }
        done({Failure::None, results});
    });
}

void getJson(Owner owner, const QUrl& url, Done done)
{
    fetch(
        owner, url, [](const Http::Response& response) { return Json::parse(response.body); }, std::move(done));
}

void getText(Owner owner, const QUrl& url, Done done)
{
    const auto read = [](const Http::Response& response) {
        const QString text = response.text();
        return text.isEmpty() ? QJsonValue(QJsonValue::Undefined) : QJsonValue(text);
    };
    fetch(owner, url, read, std::move(done));
}

} // namespace StoreClient
