#include "standin/StandIn.h"

#include "standin/Certificate.h"
#include "standin/Listener.h"

#include <QSslCertificate>
#include <QSslConfiguration>
#include <QSslKey>
#include <QSslServer>

namespace standin {

namespace {

constexpr qsizetype kMostRememberedRequests = 10'000;

bool covers(const QString& pattern, const Request& request)
{
    const QString path = pattern.section('?', 0, 0);
    const QString field = pattern.section('?', 1);
    if (!field.isEmpty() && request.query(field.section('=', 0, 0)) != field.section('=', 1))
        return false;
    return path.endsWith('/') ? request.path.startsWith(path) : request.path == path;
}

/// A longer pattern sorts after the shorter ones that it begins with.
auto longestMatch(auto& byPattern, const Request& request)
{
    auto best = byPattern.end();
    for (auto entry = byPattern.begin(); entry != byPattern.end(); ++entry) {
        if (covers(entry.key(), request))
            best = entry;
    }
    return best;
}

/// The reply of a fault under which the server does not act on the request.
std::optional<Reply> replyInPlace(std::optional<Fault> fault)
{
    switch (fault.value_or(Fault::Slow)) {
    case Fault::Empty:
    case Fault::Dropping:
    case Fault::Hanging: return Reply();
    case Fault::Nonsense: return Reply{.body = "<{\"\xff\xfe not what you asked for"};
    case Fault::ServerError: return Reply::html("<html><body><h1>500 Internal Server Error</h1></body></html>", 500);
    case Fault::Refusing: return Reply{.status = 403, .body = "Forbidden"};
    default: return std::nullopt;
    }
}

} // namespace

StandIn::StandIn(quint16 port, quint16 securePort)
{
    addProtocols(*this);
    const auto identity = Certificate::generate();
    certificate_ = identity.certificate;

    QSslConfiguration tls = QSslConfiguration::defaultConfiguration();
    tls.setLocalCertificate(QSslCertificate(identity.certificate));
    tls.setPrivateKey(QSslKey(identity.key, QSsl::Ec));
    auto* secureServer = new QSslServer;
    secureServer->setSslConfiguration(tls);

    auto listener = std::make_unique<Listener>(*this);
    port = listener->listen(new QTcpServer, port);
    securePort = listener->listen(secureServer, securePort);
    if (port == 0 || securePort == 0)
        throw std::runtime_error("the stand-in cannot listen on its ports");
    address_ = "http://127.0.0.1:" + QString::number(port);
    secureAddress_ = "https://127.0.0.1:" + QString::number(securePort);

    listener_ = listener.release();
    listener_->moveToThread(&thread_);
    QObject::connect(&thread_, &QThread::finished, listener_, &QObject::deleteLater);
    thread_.setObjectName("stand-in");
    thread_.start();
}

StandIn::~StandIn()
{
    thread_.quit();
    thread_.wait();
}

void StandIn::route(const QString& path, Handler handler)
{
    const std::lock_guard lock(mutex_);
    routes_.insert(path, std::move(handler));
}

QList<Request> StandIn::requests(const QString& path) const
{
    const std::lock_guard lock(mutex_);
    QList<Request> found = requests_;
    found.removeIf([&](const Request& request) { return !covers(path, request); });
    return found;
}

void StandIn::forgetRequests()
{
    const std::lock_guard lock(mutex_);
    requests_.clear();
}

void StandIn::fail(const QString& path, Fault fault, FaultOptions options)
{
    const std::lock_guard lock(mutex_);
    faults_.insert(path, {fault, options});
}

void StandIn::heal()
{
    const std::lock_guard lock(mutex_);
    faults_.clear();
}

void StandIn::release()
{
    const std::lock_guard lock(mutex_);
    for (const QString& path : faults_.keys()) {
        if (faults_[path].first == Fault::Held)
            faults_.remove(path);
    }
    QMetaObject::invokeMethod(listener_, [listener = listener_] { listener->release(); });
}

StandIn::Outcome StandIn::answer(const Request& request)
{
    const std::lock_guard lock(mutex_);
    if (requests_.size() == kMostRememberedRequests)
        requests_.removeFirst();
    requests_.append(request);

    Outcome outcome;
    if (const auto struck = longestMatch(faults_, request); struck != faults_.end()) {
        auto& [fault, options] = *struck;
        outcome.fault = fault;
        outcome.delay = options.delay;
        if (options.times > 0 && --options.times == 0)
            faults_.erase(struck);
    }
    if (const auto reply = replyInPlace(outcome.fault))
        outcome.reply = *reply;
    else if (const auto route = longestMatch(routes_, request); route != routes_.end())
        outcome.reply = Handler(*route)(request);
    else
        outcome.reply = Reply::notFound();
    return outcome;
}

} // namespace standin
