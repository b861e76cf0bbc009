#include "translate/XmlTranslateParser.h"

#include "core/Http.h"
#include "settings/AccountServers.h"
#include "settings/Servers.h"
#include "stats/StatManager.h"
#include "util/AppInfo.h"

#include <QXmlStreamReader>

using namespace std::chrono_literals;

namespace {

/// Many times what the longest text can be translated into.
constexpr qint64 kLargestReply = 1 << 20;

QUrl urlFor(const LanguagePair& pair)
{
    const StatManager& device = StatManager::sharedInstance();
    const QString query = Percent::query({{"type", pair.serverType},
                                          {"keyfrom", AppInfo::keyfrom()},
                                          {"vendor", AppInfo::kVendor},
                                          {"doctype", "xml"},
                                          {"xmlVersion", "1.4"},
                                          {"imei", device.macID},
                                          {"model", device.model},
                                          {"deviceid", device.deviceID},
                                          {"mid", device.sysVersion},
                                          {"userid", AccountServers::userId()}});
    return Servers::url(Server::Translation, "/translate?" + query);
}

QByteArray bodyFor(const QString& text)
{
    return "i=" + text.toUtf8().toPercentEncoding({}, "~");
}

} // namespace

void XmlTranslateParser::translate(Owner owner, const QString& text, const LanguagePair& pair,
                                   std::function<void(const Reply&)> done)
{
    StatManager::sharedInstance().setTransTime();
    const Http::Request request{.url = urlFor(pair),
                                .body = bodyFor(text),
                                .headers = {{"Content-Type", "application/x-www-form-urlencoded;"}},
                                .timeout = 10s,
                                .maxBytes = kLargestReply,
                                .repeatable = true};
    Http::send(owner, request, [done = std::move(done)](const Http::Response& response) {
        const Reply reply = response.answered() ? parse(response.body) : std::nullopt;
        StatManager& counters = StatManager::sharedInstance();
        counters.onQueryDuration(StatManager::QueryKind::Translation);
        if (reply)
            counters.onSuccessQueryTimes();
        else
            counters.onFailedQueryTimes();
        done(reply);
    });
}

XmlTranslateParser::Reply XmlTranslateParser::parse(const QByteArray& xml)
{
    QXmlStreamReader reader(xml);
    reader.setNamespaceProcessing(false);
    QString lines;
    while (!reader.atEnd()) {
        if (reader.readNext() != QXmlStreamReader::StartElement || reader.qualifiedName() != u"tgt")
            continue;
        if (const QString text = reader.readElementText(QXmlStreamReader::IncludeChildElements); !text.isEmpty())
            lines += text.trimmed() + '\n';
    }
    return reader.hasError() ? std::nullopt : Reply(lines);
}
