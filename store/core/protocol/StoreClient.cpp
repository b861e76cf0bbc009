/*
 * Sends requests to the store and turns the answers into StoreReply values. All of them pass
 * through fetch(), which reports transport failures itself and leaves the body to a reader chosen
 * by the caller. call() and callAll() build on getJson() and unpack the [status, result] pairs of
 * the API.
 */
#include "storecore/protocol/StoreClient.h"

#include "core/Http.h"
#include "core/Json.h"
#include "storecore/model/BSResponseObject.h"

namespace StoreClient {
namespace {

using Failure = StoreReply::Failure;

void fetch(Owner owner, Http::Request request, std::function<QJsonValue(const Http::Response&)> read, Done done)
{
    // The lambda holds copies of the reader and the callback, because fetch() has returned by the
    // time the answer comes.
    Http::send(owner, std::move(request), [=](const Http::Response& response) {
        if (!response.ok())
            return done({.failure = response.error == Http::Error::NoServer ? Failure::NoServer : Failure::Network,
                         .mayHaveArrived = response.mayHaveArrived});
        // Undefined is how a reader signals failure; a JSON null is a value and goes through.
        const QJsonValue value = read(response);
        done({value.isUndefined() ? Failure::Unreadable : Failure::None, value});
    });
}

QJsonValue readJson(const Http::Response& response)
{
    return Json::parseWithin(response.body);
}

/// One [status, result] pair of the API's reply.
StoreReply resultOf(const QJsonValue& pair)
{
    // This test has to come before the status is read: a missing code reads as 0, which would pass
    // for success.
    if (!pair[0].isObject())
        return {Failure::Unreadable};
    if (!BSMsgApiStatus(pair[0]).apiExecutedSuccesfully())
        return {Failure::Refused};
    return {pair[1].isUndefined() ? Failure::Unreadable : Failure::None, pair[1]};
}

} // namespace

void call(Owner owner, const BSRequestMethod& method, Done done, BSUtils::Host host)
{
    // One method is still sent as a list of one, so its pair is the first element of the answer.
    getJson(owner, BSUtils::apiRequestURLwithMethod(method, host),
            [done](const StoreReply& reply) { done(reply ? resultOf(reply.value[0]) : reply); });
}

void callAll(Owner owner, const QList<BSRequestMethod>& methods, Done done)
{
    getJson(owner, BSUtils::apiRequestURLwithMethods(methods), [done](const StoreReply& reply) {
        // A failed reply holds no array either, so this covers both cases and keeps the failure
        // that was already reported.
        if (!reply.value.isArray())
            return done({reply ? Failure::Unreadable : reply.failure});
        QJsonArray results;
        for (const QJsonValue& pair : reply.value.toArray()) {
            // Failed methods are left out, so positions do not match the request: if the first of
            // three is refused, results[0] belongs to the second.
            if (const StoreReply result = resultOf(pair))
                results.append(result.value);
        }
        done({Failure::None, results});
    });
}

void getJson(Owner owner, const QUrl& url, Done done)
{
    fetch(owner, {.url = url}, readJson, std::move(done));
}

void order(Owner owner, const QUrl& url, Done done)
{
    fetch(owner, {.url = url, .repeatable = false}, readJson, std::move(done));
}

void getText(Owner owner, const QUrl& url, Done done)
{
    const auto read = [](const Http::Response& response) {
        const QString text = response.text();
        // Turns an empty page into the failure sign that fetch() understands.
        return text.isEmpty() ? QJsonValue(QJsonValue::Undefined) : QJsonValue(text);
    };
    fetch(owner, {.url = url}, read, std::move(done));
}

} // namespace StoreClient
