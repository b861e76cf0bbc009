#pragma once

#include "core/Lifetime.h"
#include "storecore/protocol/BSUtils.h"

#include <QJsonArray>

/// What came of a request to the store.
struct StoreReply {
    enum class Failure {
        None,
        /// No server is set.
        NoServer,
        /// Offline, broken off, too slow, too long, or an error page.
        Network,
        /// An answer that is not what was asked for.
        Unreadable,
        /// The method's status is no success.
        Refused,
    };

    Failure failure = Failure::None;
    /// The JSON, or the page's text, that was asked for.
    QJsonValue value;
    /// No whole answer came, but the store may have acted on the request.
    bool mayHaveArrived = false;

    explicit operator bool() const { return failure == Failure::None; }
};

/// Requests to the store. Each is answered exactly once, later and on the main thread, unless its owner has gone;
/// a reply that is endless or oversized is a failure.
namespace StoreClient {

using Done = std::function<void(const StoreReply&)>;

/// The value is the method's result, whose status was a success.
void call(Owner owner, const BSRequestMethod& method, Done done, BSUtils::Host host = BSUtils::Host::Switched);
/// The value is the array of the results of those methods that succeeded.
void callAll(Owner owner, const QList<BSRequestMethod>& methods, Done done);

/// The value is an object or an array.
void getJson(Owner owner, const QUrl& url, Done done);
/// The same for what changes something on the server, which therefore goes out once.
void order(Owner owner, const QUrl& url, Done done);
/// The value is the text, which is not empty.
void getText(Owner owner, const QUrl& url, Done done);

} // namespace StoreClient
