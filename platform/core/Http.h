#pragma once

#include "core/Lifetime.h"
#include "core/Percent.h"

#include <QNetworkCookie>
#include <QUrl>

#include <chrono>

class QSslCertificate;

/// Requests over http and https, carried out on a thread of their own and callable from any other.
///
/// Answers come on the main thread, never inside the call. Ending or renewing the owner's lifetime cancels a request.
/// Peers are always checked, nothing is cached, and no address is ever logged.
namespace Http {

using Headers = QList<std::pair<QByteArray, QByteArray>>;

/// Scheme, host and port, spelt in one way: equal for two addresses of one server.
QString originOf(const QUrl& url);

/// Whether it is a well-formed http or https address with a host.
bool isWebAddress(const QUrl& url);

enum class Error {
    None,
    /// The address is empty (no server is set) or not one of the web.
    NoServer,
    Offline,
    Timeout,
    /// The peer's certificate is not to be trusted.
    Certificate,
    /// Not found, refused, or broken off.
    Connection,
    TooLarge,
    /// A download could not be stored.
    CannotWrite,
    /// Seen by blocking callers only.
    Cancelled,
};

struct Request {
    QUrl url;
    /// With a body the request is a POST.
    std::optional<QByteArray> body;
    /// A request with headers of its own, which may be credentials, follows redirects only within its origin.
    Headers headers;
    /// The longest silence; a trickle of less than 500 bytes a second counts as one. What keeps above that may
    /// take any time when it goes up or into a file, but an answer in memory four times this.
    std::chrono::milliseconds timeout = std::chrono::seconds(15);
    /// Whether the shared CookieJar is read and written.
    bool cookies = true;
    /// The names of cookies that the answer may not set by itself. The caller finds them in `Response::heldCookies`.
    QByteArrayList holdsCookies;
    /// Holds for answers in memory, not for downloads.
    qint64 maxBytes = 4 << 20;
    /// Whether it may go out again by itself when its connection breaks before the answer, by which time the server may
    /// have acted on it. Unless this says otherwise, that holds for a GET and not for a POST.
    std::optional<bool> repeatable;

    /// A POST of URL-encoded fields.
    static Request form(const QUrl& url, const Percent::Fields& fields);
};

struct Response {
    Error error = Error::None;
    int status = 0;
    QByteArray body;
    Headers headers;
    /// Each with the address that set it, which may be that of a redirect.
    QList<std::pair<QNetworkCookie, QUrl>> heldCookies;
    /// No whole answer came, but the request had gone out: the server may have acted on it.
    bool mayHaveArrived = false;

    /// A whole answer came, whatever its status.
    bool answered() const { return error == Error::None; }
    /// A whole answer came, with a status of success.
    bool ok() const { return answered() && status / 100 == 2; }
    /// The body as UTF-8; empty when it is not that.
    QString text() const;
    QByteArray header(QByteArrayView name) const;
};

using Done = std::function<void(const Response&)>;
/// Bytes of the whole file; `total` is 0 while unknown.
using Progress = std::function<void(qint64 received, qint64 total)>;

void send(Owner owner, Request request, Done done);
void get(Owner owner, const QUrl& url, Done done);

/// For worker threads only.
Response sendBlocking(Request request, Owner owner = Owner::app());

/// Fetches a file, which appears at `path` only once it is whole (`ok()`). What a cancelled or broken download had
/// received stays beside it, and the next download to that path goes on from there. `progress` may be empty.
void download(Owner owner, Request request, const QString& path, Progress progress, Done done);
qint64 partialSize(const QString& path);
void discardPartial(const QString& path);

/// Trusts the certificates of this PEM text besides the system's, in place of those given before.
void trustAlso(const QByteArray& pem);
/// Whether it is one of those, in date, and made out to this host.
bool isAlsoTrusted(const QSslCertificate& certificate, const QString& host);

/// Cancels everything and refuses what comes later, so that no worker stays blocked while the app ends.
void shutDown();

} // namespace Http
