/*
 * Keeps a stored home page up to date: it fetches an XML announcement, compares its version with
 * the recorded one and, if they differ, downloads and stores the page. Each run that is not
 * replaced by a newer one ends in finish, which reports the outcome.
 */
#include "homeready/XMLHomePageUpdateParser.h"

#include "core/Files.h"
#include "core/Http.h"
#include "core/Paths.h"
#include "core/Setting.h"
#include "core/WorkQueues.h"
#include "kit/browser/Links.h"
#include "settings/Servers.h"

#include <QXmlStreamReader>

namespace {

Setting<QString> pageVersion()
{
    return Setting<QString>("index_pageversion");
}

struct Announcement {
    QString version;
    QUrl page;
};

/// Nothing for a broken document, or one without a version. An address counts only after the version.
std::optional<Announcement> announcementOf(const QByteArray& xml)
{
    std::optional<Announcement> announcement;
    QXmlStreamReader reader(xml);
    while (!reader.atEnd()) {
        if (reader.readNext() != QXmlStreamReader::StartElement)
            continue;
        if (reader.name() == u"version")
            announcement = {reader.readElementText().trimmed()};
        else if (reader.name() == u"url" && announcement)
            announcement->page = QUrl(reader.readElementText().trimmed());
    }
    // Errors are judged at the end, so a document that breaks off after its version still gives
    // nothing.
    return reader.hasError() ? std::nullopt : announcement;
}

} // namespace

QString XMLHomePageUpdateParser::pagePath()
{
    return Paths::documents("homepage/index.html");
}

QString XMLHomePageUpdateParser::curVersion()
{
    return pageVersion()();
}

void XMLHomePageUpdateParser::parseXMLFileAtURL(const QUrl& url, Done updateDone)
{
    // A new run replaces the one before it; the earlier callback is overwritten without being
    // called.
    update_.renewLifetime();
    updateDone_ = std::move(updateDone);
    isUpdateDone_ = false;
    fetch(url, [this](const QByteArray& xml) {
        const auto online = announcementOf(xml);
        if (!online)
            finish(Outcome::Failed);
        else if (online->version == curVersion())
            finish(Outcome::UpToDate);
        else
            downloadFile(online->page, online->version);
    });
}

// An address off the Dictionary server is swapped for an empty one before sending. An error or an
// empty body ends the run as Failed, so the next step can rely on having data.
void XMLHomePageUpdateParser::fetch(const QUrl& url, std::function<void(const QByteArray&)> then)
{
    // With a header of its own, a request follows no redirect to another server.
    Http::Request request{.url = Servers::isOn(Server::Dictionary, url) ? url : QUrl(),
                          .headers = {{"Cache-Control", "no-cache"}}};
    Http::send(update_, std::move(request), [this, then = std::move(then)](const Http::Response& response) {
        if (response.ok() && !response.body.isEmpty())
            then(response.body);
        else
            finish(Outcome::Failed);
    });
}

void XMLHomePageUpdateParser::downloadFile(const QUrl& url, const QString& onlineVersion)
{
    fetch(url, [this, onlineVersion](const QByteArray& page) {
        // Captures copies and touches no member, since it runs on the low priority queue.
        const auto store = [page, onlineVersion] {
            // The page is written before its version is recorded. If writing fails, the old
            // version stays and the next run tries again.
            if (!Files::write(pagePath(), page))
                return Outcome::Failed;
            pageVersion().set(onlineVersion);
            return Outcome::Updated;
        };
        lowPriorityQueue().run(update_, store, [this](Outcome outcome) { finish(outcome); });
    });
}

void XMLHomePageUpdateParser::finish(Outcome outcome)
{
    isUpdateDone_ = outcome != Outcome::Failed;
    // The callback is taken out before it is called, so it runs once and may itself start a new
    // run without losing that run's callback.
    if (const Done done = std::exchange(updateDone_, {}))
        done(outcome);
}

bool XMLHomePageUpdateParser::shouldStartLoadWithRequest(const QUrl& url, bool tapped)
{
    // A tapped link loads in the page only if openInSafari does not take it; other loads go ahead.
    return !tapped || !Links::openInSafari(url.toString(QUrl::FullyEncoded));
}
