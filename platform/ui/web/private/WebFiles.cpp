#include "ui/web/private/WebFiles.h"

#include <QBuffer>
#include <QCryptographicHash>
#include <QDir>
#include <QMimeDatabase>
#include <QPointer>
#include <QWebEngineUrlRequestJob>

namespace {

const QByteArray kByteOrderMark = "\xEF\xBB\xBF";
const QByteArray kDoctype = "<!doctype html>";

/// The engine cannot send headers. Put before a page, the policy becomes the first thing in its head.
QByteArray sealOf(const WebFiles::Site& site)
{
    return R"(<meta http-equiv="Content-Security-Policy" content="default-src 'self' data:; )" +
           QByteArray(site.showsWebPictures ? "img-src 'self' data: http: https:; " : "") +
           R"(style-src 'self' 'unsafe-inline'; frame-src 'none'; object-src 'none'">)";
}

void reply(QWebEngineUrlRequestJob* job, const QByteArray& type, const QByteArray& content)
{
    auto* buffer = new QBuffer(job);
    buffer->setData(content);
    job->reply(type, buffer);
}

} // namespace

QUrl WebFiles::addressOfFile(const Site& site, const QString& file)
{
    const QString host = (!site.isSealed          ? 'f'
                          : site.showsWebPictures ? 'p'
                                                  : 's') +
                         QString::number(site.lane) + '-' +
                         QCryptographicHash::hash(site.folder.toUtf8(), QCryptographicHash::Sha1).toHex().left(16);
    sites_.insert(host, site);
    QUrl url;
    url.setScheme(kScheme);
    url.setHost(host);
    url.setPath(QDir::cleanPath('/' + file));
    return url;
}

QUrl WebFiles::addressOfText(Owner owner, const QString& html, const Site& site, const QString& base)
{
    const QUrl url = addressOfFile(site, base + "/text-" + QString::number(++lastText_));
    // The byte order mark settles the encoding, whatever the text says; the doctype lets a page be lower than its view.
    texts_.insert(url, kByteOrderMark + kDoctype + (site.isSealed ? sealOf(site) : QByteArray()) + html.toUtf8());
    owner.whenEnded([files = QPointer(this), url] {
        if (files)
            files->texts_.remove(url);
    });
    return url;
}

void WebFiles::requestStarted(QWebEngineUrlRequestJob* job)
{
    const QUrl url = job->requestUrl().adjusted(QUrl::RemoveQuery | QUrl::RemoveFragment);
    const QUrl asker = job->initiator();
    if (url.scheme() != kScheme || (!asker.isEmpty() && (asker.scheme() != kScheme || asker.host() != url.host())))
        return job->fail(QWebEngineUrlRequestJob::RequestDenied);
    if (const auto text = texts_.constFind(url); text != texts_.constEnd())
        return reply(job, "text/html", *text);

    // Canonical paths see through "..%2f" and links.
    const Site site = sites_.value(url.host());
    const QString folder = QFileInfo(site.folder).canonicalFilePath();
    QFile file(QFileInfo(folder + url.path()).canonicalFilePath());
    if (folder.isEmpty() || !file.fileName().startsWith(folder + '/') || !file.open(QIODevice::ReadOnly))
        return job->fail(QWebEngineUrlRequestJob::UrlNotFound);
    const QByteArray type =
        QMimeDatabase().mimeTypeForFile(file.fileName(), QMimeDatabase::MatchExtension).name().toLatin1();
    QByteArray content = file.readAll();
    if (!type.contains("html"))
        return reply(job, type, content);
    if (site.isSealed)
        content.insert(content.startsWith(kByteOrderMark) ? kByteOrderMark.size() : 0, kDoctype + sealOf(site));
    reply(job, "text/html", content);
}
