#include "core/Http.h"

#include "core/Files.h"
#include "core/HttpTransfer.h"
#include "core/MainQueue.h"
#include "core/Reachability.h"

#include <QCoreApplication>
#include <QSslError>
#include <QStringDecoder>
#include <QThread>

#include <future>

using namespace Http;

namespace {

/// The network thread, started by the first request.
class Network {
public:
    static Network& shared()
    {
        static auto* const shared = new Network;
        return *shared;
    }

    void submit(HttpTransfer::Job job)
    {
        if (!isWebAddress(job.request.url))
            return job.done({.error = Error::NoServer});
        if (Reachability::isForcedOffline())
            return job.done({.error = Error::Offline});

        const std::lock_guard lock(mutex_);
        if (closed_)
            return job.done({.error = Error::Cancelled});
        if (!connections_)
            start();
        QMetaObject::invokeMethod(connections_, [connections = connections_, job = std::move(job), pem = alsoTrusted_] {
            (new HttpTransfer(*connections, job))
                ->start(pem.isEmpty() ? QList<QSslCertificate>() : QSslCertificate::fromData(pem));
        });
    }

    void trustAlso(const QByteArray& pem)
    {
        const std::lock_guard lock(mutex_);
        if (std::exchange(alsoTrusted_, pem) != pem && connections_ && !closed_)
            QMetaObject::invokeMethod(connections_, &HttpConnections::abandon);
    }

    QByteArray alsoTrusted()
    {
        const std::lock_guard lock(mutex_);
        return alsoTrusted_;
    }

    void shutDown()
    {
        {
            const std::lock_guard lock(mutex_);
            if (std::exchange(closed_, true) || !connections_)
                return;
        }
        // The object itself stays, for cancellations that are still on their way to it.
        QMetaObject::invokeMethod(connections_, [this] {
            qDeleteAll(QObjectList(connections_->children()));
            connections_->abandon();
            thread_.quit();
        });
        thread_.wait();
    }

private:
    void start()
    {
        connections_ = new HttpConnections;
        connections_->moveToThread(&thread_);
        thread_.setObjectName("network");
        thread_.start();
        qAddPostRoutine(Http::shutDown);
    }

    std::mutex mutex_;
    QThread thread_;
    HttpConnections* connections_ = nullptr;
    QByteArray alsoTrusted_;
    bool closed_ = false;
};

/// `done` is moved along, so that what it captured is released on the main thread too.
Done onMainThread(Owner owner, Done done)
{
    return [owner, held = std::make_shared<Done>(std::move(done))](const Response& response) {
        MainQueue::post(owner, [done = std::exchange(*held, nullptr), response] {
            if (done && response.error != Error::Cancelled)
                done(response);
        });
    };
}

} // namespace

Request Request::form(const QUrl& url, const Percent::Fields& fields)
{
    return {.url = url, .body = Percent::query(fields).toLatin1()};
}

QString Response::text() const
{
    QStringDecoder utf8(QStringDecoder::Utf8, QStringDecoder::Flag::Stateless);
    const QString decoded = utf8(body);
    return utf8.hasError() ? QString() : decoded;
}

QByteArray Response::header(QByteArrayView name) const
{
    for (const auto& [key, value] : headers) {
        if (key.compare(name, Qt::CaseInsensitive) == 0)
            return value;
    }
    return {};
}

bool Http::isWebAddress(const QUrl& url)
{
    return url.isValid() && !url.host().isEmpty() && (url.scheme() == "http" || url.scheme() == "https");
}

void Http::send(Owner owner, Request request, Done done)
{
    Network::shared().submit({owner, std::move(request), onMainThread(owner, std::move(done))});
}

void Http::get(Owner owner, const QUrl& url, Done done)
{
    send(owner, {.url = url}, std::move(done));
}

Response Http::sendBlocking(Request request, Owner owner)
{
    if (MainQueue::isCurrent())
        qWarning("A blocking request holds up the main thread");
    const auto answer = std::make_shared<std::promise<Response>>();
    auto response = answer->get_future();
    Network::shared().submit(
        {owner, std::move(request), [answer](const Response& given) { answer->set_value(given); }});
    return response.get();
}

void Http::download(Owner owner, Request request, const QString& path, Progress progress, Done done)
{
    Network::shared().submit(
        {owner, std::move(request), onMainThread(owner, std::move(done)), path, std::move(progress)});
}

qint64 Http::partialSize(const QString& path)
{
    return Files::size(HttpTransfer::partialPath(path));
}

void Http::discardPartial(const QString& path)
{
    Files::remove(HttpTransfer::partialPath(path));
    Files::discard(HttpTransfer::versionPath(path));
}

void Http::trustAlso(const QByteArray& pem)
{
    Network::shared().trustAlso(pem);
}

QString Http::originOf(const QUrl& url)
{
    return url.scheme() + "://" + url.host() + ':' + QString::number(url.port(url.scheme() == "https" ? 443 : 80));
}

bool Http::isAlsoTrusted(const QSslCertificate& certificate, const QString& host)
{
    const auto concernsIssuer = [](const QSslError& error) {
        return QList{QSslError::SelfSignedCertificate, QSslError::UnableToGetLocalIssuerCertificate,
                     QSslError::UnableToVerifyFirstCertificate}
            .contains(error.error());
    };
    return !host.isEmpty() && QSslCertificate::fromData(Network::shared().alsoTrusted()).contains(certificate) &&
           std::ranges::all_of(QSslCertificate::verify({certificate}, host), concernsIssuer);
}

void Http::shutDown()
{
    Network::shared().shutDown();
}
