#include "core/HttpTransfer.h"

#include "core/Files.h"
#include "core/MainQueue.h"

#include <QElapsedTimer>
#include <QFileInfo>
#include <QPointer>
#include <QRegularExpression>
#include <QSslConfiguration>

using Http::Error;

namespace {

constexpr int kPartialContent = 206;
constexpr int kRangeNotSatisfiable = 416;
constexpr int kProgressMilliseconds = 50;
constexpr int kMostRedirects = 10;
constexpr int kLeastBytesPerSecond = 500;
constexpr int kTimeoutsPerAnswer = 4;

QNetworkRequest makeRequest(const Http::Request& wanted, const QList<QSslCertificate>& alsoTrusted)
{
    QNetworkRequest request(wanted.url);
    if (wanted.body)
        request.setHeader(QNetworkRequest::ContentTypeHeader, "application/x-www-form-urlencoded");
    for (const auto& [name, value] : wanted.headers)
        request.setRawHeader(name, QByteArray(value).replace('\r', "").replace('\n', ""));
    // Qt would give cookies to a redirect of a request that is to have none, and hide those that a redirect sets.
    request.setAttribute(QNetworkRequest::RedirectPolicyAttribute, QNetworkRequest::ManualRedirectPolicy);
    request.setAttribute(QNetworkRequest::CookieLoadControlAttribute, QNetworkRequest::Manual);
    request.setAttribute(QNetworkRequest::CookieSaveControlAttribute, QNetworkRequest::Manual);
    // After a sleep, Qt would go on asking over an HTTP/2 connection that has died, however often that times out.
    request.setAttribute(QNetworkRequest::Http2AllowedAttribute, false);
    if (!alsoTrusted.isEmpty()) {
        auto tls = QSslConfiguration::defaultConfiguration();
        tls.addCaCertificates(alsoTrusted);
        request.setSslConfiguration(tls);
    }
    return request;
}

/// A body that can be read only once. No QBuffer, which Qt would read by itself.
class OneTimeBody : public QIODevice {
public:
    OneTimeBody(QByteArray bytes, QObject* owner) : QIODevice(owner), bytes_(std::move(bytes)) { open(ReadOnly); }

    bool isSequential() const override { return true; }
    bool reset() override { return false; }
    qint64 bytesAvailable() const override { return bytes_.size() - taken_ + QIODevice::bytesAvailable(); }

protected:
    qint64 readData(char* to, qint64 most) override
    {
        const qint64 size = std::min<qint64>(most, bytes_.size() - taken_);
        std::copy_n(bytes_.cbegin() + taken_, size, to);
        taken_ += size;
        return size > 0 ? size : -1;
    }
    qint64 writeData(const char*, qint64) override { return -1; }

private:
    const QByteArray bytes_;
    qint64 taken_ = 0;
};

} // namespace

std::shared_ptr<QNetworkAccessManager> HttpConnections::open()
{
    // It must outlive the replies of the last transfer that used it.
    if (!manager_)
        manager_ = {new QNetworkAccessManager, [](QNetworkAccessManager* manager) { manager->deleteLater(); }};
    return manager_;
}

HttpTransfer::HttpTransfer(HttpConnections& connections, Job job)
    : QObject(&connections), connections_(connections), manager_(connections.open()), job_(std::move(job)),
      cookies_(job_.request), file_(partialPath(job_.path))
{
    for (QTimer* timer : {&silence_, &deadline_})
        connect(timer, &QTimer::timeout, this, &HttpTransfer::giveUp);
}

HttpTransfer::~HttpTransfer()
{
    finish(Error::Cancelled);
}

void HttpTransfer::start(const QList<QSslCertificate>& alsoTrusted)
{
    if (!job_.owner.alive())
        return finish(Error::Cancelled);
    // The owner ends on another thread, where this object may be gone: it is looked at only on its own.
    hook_ = job_.owner.whenEnded([connections = &connections_, self = QPointer(this)] {
        QMetaObject::invokeMethod(
            connections,
            [self] {
                if (self)
                    self->finish(Error::Cancelled);
            },
            Qt::QueuedConnection);
    });
    request_ = makeRequest(job_.request, alsoTrusted);
    deadline_.start(job_.request.timeout * kTimeoutsPerAnswer);
    send();
}

void HttpTransfer::send()
{
    body_.clear();
    QNetworkRequest request = request_;
    if (const QByteArray cookies = cookies_.headerFor(request.url()); !cookies.isEmpty())
        request.setRawHeader("Cookie", cookies);
    if (!job_.path.isEmpty()) {
        // Ranges count the bytes as they travel.
        request.setRawHeader("Accept-Encoding", "identity");
        resumedAt_ = Http::partialSize(job_.path);
        if (resumedAt_ > 0) {
            request.setRawHeader("Range", "bytes=" + QByteArray::number(resumedAt_) + '-');
            if (const auto version = Files::read(versionPath(job_.path)); version && !version->isEmpty())
                request.setRawHeader("If-Range", *version);
        }
    }
    reply_ = isRepeatable() ? ask(request) : sendOnce(request);
    silence_.start(job_.request.timeout);
    // The request follows a handshake at once.
    for (const auto signal : {&QNetworkReply::requestSent, &QNetworkReply::encrypted})
        connect(reply_, signal, this, [this] { hasGoneOut_ = true; });
    QElapsedTimer begun;
    begun.start();
    connect(reply_, &QNetworkReply::uploadProgress, this, [this, begun, before = qint64(0)](qint64 taken) mutable {
        if (!noteTraffic(taken - std::exchange(before, taken)))
            return;
        // The system holds a part of what it has taken. Sending that takes no longer than what went before.
        const std::chrono::milliseconds held(begun.elapsed());
        silence_.start(job_.request.timeout + held);
        if (deadline_.isActive())
            deadline_.start(job_.request.timeout * kTimeoutsPerAnswer + held);
    });
    connect(reply_, &QNetworkReply::metaDataChanged, this, [this] {
        hasGoneOut_ = true;
        silence_.start(job_.request.timeout);
        cookies_.take(reply_->header(QNetworkRequest::SetCookieHeader).value<QList<QNetworkCookie>>(), request_.url());
    });
    connect(reply_, &QNetworkReply::sslErrors, this, [this] { certificateRefused_ = true; });
    connect(reply_, &QNetworkReply::readyRead, this, &HttpTransfer::receive);
    connect(reply_, &QNetworkReply::finished, this, &HttpTransfer::replyFinished);
}

QNetworkReply* HttpTransfer::ask(const QNetworkRequest& request)
{
    QNetworkReply* reply = job_.request.body ? manager_->post(request, *job_.request.body) : manager_->get(request);
    reply->setParent(this);
    return reply;
}

bool HttpTransfer::isRepeatable() const
{
    return job_.request.repeatable.value_or(!job_.request.body);
}

/// Qt sends up to four times what its connection leaves unanswered, unless there is a body that it cannot read again.
/// An empty one will do. The connection is new, since one that was kept open may have died unnoticed.
QNetworkReply* HttpTransfer::sendOnce(QNetworkRequest request)
{
    const QByteArray body = job_.request.body.value_or(QByteArray());
    request.setHeader(QNetworkRequest::ContentLengthHeader, body.size());
    request.setAttribute(QNetworkRequest::DoNotBufferUploadDataAttribute, true);
    auto* manager = new QNetworkAccessManager(this);
    return manager->sendCustomRequest(request, job_.request.body ? "POST" : "GET", new OneTimeBody(body, manager));
}

bool HttpTransfer::noteTraffic(qint64 bytes)
{
    traffic_ += std::max<qint64>(bytes, 0);
    if (traffic_ < job_.request.timeout.count() * kLeastBytesPerSecond / 1000)
        return false;
    traffic_ = 0;
    silence_.start(job_.request.timeout);
    return true;
}

void HttpTransfer::receive()
{
    const QByteArray bytes = reply_->isOpen() ? reply_->readAll() : QByteArray();
    noteTraffic(bytes.size());
    if (job_.path.isEmpty() || status() / 100 != 2) {
        body_ += bytes;
        if (body_.size() > job_.request.maxBytes)
            finish(Error::TooLarge);
        return;
    }
    if (!file_.isOpen() && !beginFile())
        return;
    if (file_.write(bytes) != bytes.size())
        return finish(Error::CannotWrite);
    if (!sinceProgress_.isValid() || sinceProgress_.hasExpired(kProgressMilliseconds))
        reportProgress();
}

bool HttpTransfer::beginFile()
{
    deadline_.stop();
    total_ = reply_->header(QNetworkRequest::ContentLengthHeader).toLongLong();
    const bool continues = status() == kPartialContent;
    if (continues) {
        static const QRegularExpression form(R"(^bytes (\d+)-\d+/(\d+|\*)$)");
        const auto range = form.match(QString::fromLatin1(reply_->rawHeader("Content-Range")));
        if (!range.hasMatch() || range.captured(1).toLongLong() != resumedAt_) {
            Http::discardPartial(job_.path);
            finish(Error::Connection);
            return false;
        }
        total_ = range.captured(2).toLongLong();
    }
    Files::makeFolder(QFileInfo(job_.path).path());
    if (!file_.open((continues ? QFile::Append : QFile::WriteOnly) | QFile::Unbuffered)) {
        finish(Error::CannotWrite);
        return false;
    }
    if (!continues) {
        const QByteArray tag = reply_->rawHeader("ETag");
        Files::write(versionPath(job_.path), tag.startsWith('"') ? tag : reply_->rawHeader("Last-Modified"));
    }
    return true;
}

void HttpTransfer::reportProgress()
{
    sinceProgress_.start();
    if (job_.progress)
        MainQueue::post(job_.owner, std::bind(job_.progress, file_.size(), total_));
}

void HttpTransfer::replyFinished()
{
    receive();
    if (!reply_)
        return;
    // Qt reports a status such as 404 as an error too; those of the transport have the low numbers.
    const auto error = reply_->error();
    // These come before the signal at times.
    hasGoneOut_ |= error == QNetworkReply::RemoteHostClosedError || error == QNetworkReply::ContentReSendError;
    if (status() == 0 || (error != QNetworkReply::NoError && error < QNetworkReply::ContentAccessDenied))
        return finish(certificateRefused_ ? Error::Certificate : Error::Connection);

    if (isRedirect())
        return followRedirect();
    if (status() == kRangeNotSatisfiable && resumedAt_ > 0 && Files::remove(file_.fileName())) {
        dropReply();
        return send();
    }
    if (!file_.isOpen())
        return finish(isCutShort() ? Error::Connection : Error::None);
    if (total_ > 0 && file_.size() != total_)
        return finish(Error::Connection);
    if (!job_.owner.alive())
        return finish(Error::Cancelled);

    reportProgress();
    if (!Files::replace(file_.fileName(), job_.path))
        return finish(Error::CannotWrite);
    Http::discardPartial(job_.path);
    finish(Error::None);
}

bool HttpTransfer::isRedirect() const
{
    return QList{301, 302, 303, 307, 308}.contains(status()) && reply_->hasRawHeader("Location");
}

void HttpTransfer::followRedirect()
{
    const QUrl from = request_.url();
    const QUrl to = from.resolved(QUrl::fromEncoded(reply_->rawHeader("Location")));
    const bool leavesTls = from.scheme() == "https" && to.scheme() != "https";
    const bool takesHeadersAway = !job_.request.headers.isEmpty() && Http::originOf(from) != Http::originOf(to);
    if (++redirects_ > kMostRedirects || !Http::isWebAddress(to) || leavesTls || takesHeadersAway)
        return finish(Error::Connection);
    // Only the last two of the statuses ask for the same request again.
    if (status() < 307) {
        job_.request.body.reset();
        request_.setHeader(QNetworkRequest::ContentTypeHeader, {});
    }
    request_.setUrl(to);
    dropReply();
    send();
}

/// Qt takes the closing of a connection for the end of the body, whatever length was announced.
bool HttpTransfer::isCutShort() const
{
    return !reply_->hasRawHeader("Content-Encoding") &&
           body_.size() < reply_->header(QNetworkRequest::ContentLengthHeader).toLongLong();
}

void HttpTransfer::giveUp()
{
    // After a sleep all that were open may be dead, and Qt would try one after the other.
    if (status() == 0)
        connections_.abandon();
    // Of a request that is sent with an empty body, Qt does not say when it goes out. Only a handshake shows it.
    const bool hasEmptyBody = !isRepeatable() && job_.request.body.value_or(QByteArray()).isEmpty();
    hasGoneOut_ |= hasEmptyBody && request_.url().scheme() == "http";
    finish(Error::Timeout);
}

void HttpTransfer::finish(Error error)
{
    const auto done = std::exchange(job_.done, nullptr);
    if (!done)
        return;
    Http::Response response{.error = error, .mayHaveArrived = hasGoneOut_};
    if (error == Error::None)
        response = {.status = status(),
                    .body = std::move(body_),
                    .headers = reply_->rawHeaderPairs(),
                    .heldCookies = cookies_.held()};
    dropReply();
    silence_.stop();
    deadline_.stop();
    file_.close();
    if (hook_)
        job_.owner.forget(*hook_);
    deleteLater();
    done(response);
}

void HttpTransfer::dropReply()
{
    if (auto* reply = std::exchange(reply_, nullptr)) {
        reply->disconnect(this);
        reply->abort();
    }
}

int HttpTransfer::status() const
{
    return reply_->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
}
