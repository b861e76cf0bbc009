#pragma once

#include "standin/Exchange.h"

#include <QMap>
#include <QThread>

#include <mutex>
#include <typeindex>

namespace standin {

enum class Fault {
    /// The right answer, after a delay.
    Slow,
    /// The right answer in twenty pieces, spread over the delay.
    Trickling,
    /// The connection ends half-way through the body.
    Broken,
    /// Status 200 without a body.
    Empty,
    /// Status 200 with a body that is nothing of what was asked for.
    Nonsense,
    /// Status 500 with an HTML page.
    ServerError,
    /// Status 403.
    Refusing,
    /// The connection ends without a word.
    Dropping,
    /// The same, but the server has acted on the request.
    Unanswered,
    /// No answer, ever.
    Hanging,
    /// The right answer, once release() is called: for tests of what happens meanwhile.
    Held,
};

struct FaultOptions {
    /// How many requests it strikes; all of them when negative.
    int times = -1;
    std::chrono::milliseconds delay = std::chrono::seconds(1);
};

/// Answers for all of the app's servers on the loopback address, over HTTP and HTTPS, from a thread of its own.
///
/// A protocol is a class with a constructor from `StandIn&` that adds its routes; Protocols.cpp lists them. Handlers
/// run one at a time, under the lock that `with()` takes, so a protocol needs no lock of its own. A path that ends in
/// "/" stands, here and below, for everything beneath it, and "/act?m=msg" for the requests with that value in their
/// query; the longest match holds.
class StandIn {
public:
    using Handler = std::function<Reply(const Request&)>;

    /// Port 0 takes a free one. Throws when it cannot listen.
    explicit StandIn(quint16 port = 0, quint16 securePort = 0);
    ~StandIn();

    /// "http://127.0.0.1:port"
    QString address() const { return address_; }
    QString secureAddress() const { return secureAddress_; }
    QUrl url(const QString& pathAndQuery) const { return address_ + pathAndQuery; }
    /// The PEM text of the self-signed certificate, which is made anew for every run.
    QByteArray certificate() const { return certificate_; }

    /// Adds or replaces a route. A test may script an answer this way.
    void route(const QString& path, Handler handler);

    template <class Protocol>
    void add()
    {
        const std::lock_guard lock(mutex_);
        protocols_[typeid(Protocol)] = std::make_shared<Protocol>(*this);
    }

    /// Calls `use` with a protocol's object, from a test or from another protocol's handler.
    template <class Protocol>
    auto with(auto use)
    {
        const std::lock_guard lock(mutex_);
        return use(*static_cast<Protocol*>(protocols_.at(typeid(Protocol)).get()));
    }

    /// What has arrived for a path, oldest first.
    QList<Request> requests(const QString& path = "/") const;
    void forgetRequests();

    void fail(const QString& path, Fault fault, FaultOptions options = {});
    /// Ends all faults.
    void heal();
    /// Ends the faults Held and sends what they were holding.
    void release();

private:
    class Listener;
    struct Outcome {
        Reply reply;
        std::optional<Fault> fault;
        std::chrono::milliseconds delay{};
    };

    Outcome answer(const Request& request);

    mutable std::recursive_mutex mutex_;
    QMap<QString, Handler> routes_;
    QMap<QString, std::pair<Fault, FaultOptions>> faults_;
    QList<Request> requests_;
    std::map<std::type_index, std::shared_ptr<void>> protocols_;
    QString address_;
    QString secureAddress_;
    QByteArray certificate_;
    QThread thread_;
    Listener* listener_ = nullptr;
};

void addProtocols(StandIn& server);

} // namespace standin
