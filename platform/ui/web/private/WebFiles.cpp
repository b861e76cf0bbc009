#include "ui/web/private/WebFiles.h"

#include <QBuffer>
#include <QCryptographicHash>
#include <QFileInfo>
#include <QMimeDatabase>
#include <QPointer>
#include <QWebEngineUrlRequestJob>

namespace {

void reply(QWebEngineUrlRequestJob* job, const QByteArray& type, const QByteArray& content)
{
    auto* buffer = new QBuffer(job);
    buffer->setData(content);
    job->reply(type, buffer);
}

} // namespace

QUrl WebFiles::addressOfFile(const QString& folder, const QString& file)
{
    const QString host = 'f' + QCryptographicHash::hash(folder.toUtf8(), QCryptographicHash::Sha1).toHex().left(16);
    if (!folder.isEmpty())
        folders_.insert(host, folder);
    QUrl url;
    url.setScheme(kScheme);
    url.setHost(host);
    url.setPath('/' + file);
    return url;
}

QUrl WebFiles::addressOfText(Owner owner, const QString& html, const QString& folder)
{
    const QUrl url = addressOfFile(folder, QStringLiteral("text-%1").arg(++lastText_));
    // The byte order mark settles the encoding, whatever the text says; the doctype lets a page be lower than its view.
    texts_.insert(url, "\xEF\xBB\xBF<!doctype html>" + html.toUtf8());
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
    const QString folder = QFileInfo(folders_.value(url.host())).canonicalFilePath();
    QFile file(QFileInfo(folder + url.path()).canonicalFilePath());
    if (folder.isEmpty() || !file.fileName().startsWith(folder + '/') || !file.open(QIODevice::ReadOnly))
        return job->fail(QWebEngineUrlRequestJob::UrlNotFound);
    const QByteArray type =
        QMimeDatabase().mimeTypeForFile(file.fileName(), QMimeDatabase::MatchExtension).name().toLatin1();
    reply(job, type.contains("html") ? "text/html" : type, file.readAll());
}
