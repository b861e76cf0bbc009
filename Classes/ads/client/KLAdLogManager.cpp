/*
 * Collects impressions in `logs_`, by day and entity, and uploads all of them as one JSON array.
 * One upload runs at a time, guarded by `isSendingLog_`; a status of 200 removes just what was
 * sent, and anything else leaves it for a later attempt. The files mirror the records of yesterday
 * and today, and are written on the ad queue from a copy. The server address is stored beside
 * them, so that counts made for one server are not sent to another.
 */
#include "ads/client/KLAdLogManager.h"

#include "ads/client/AdQueue.h"
#include "ads/client/AdServer.h"
#include "ads/client/AdSettings.h"
#include "core/Clock.h"
#include "core/Http.h"
#include "core/Json.h"
#include "core/Paths.h"
#include "core/PropertyList.h"
#include "core/Reachability.h"

namespace {

constexpr auto kFileName = "yyyyMMdd";

QDir folder()
{
    return Paths::documents("adsLog");
}

QList<QDate> keptDays()
{
    // Only these days are read and written. Older records that are still in memory can be sent,
    // but are not saved again.
    return {Clock::today().addDays(-1), Clock::today()};
}

bool areForThisServer()
{
    return AdSettings::logsFor() == AdServer::address();
}

/// Makes these the only files of the folder.
void replaceFiles(const QVariantMap& files)
{
    // An empty map therefore empties the folder.
    for (const QString& name : folder().entryList(QDir::Files)) {
        if (!files.contains(name))
            folder().remove(name);
    }
    for (const auto& [name, content] : files.asKeyValueRange())
        PropertyList::write(folder().filePath(name), content);
}

} // namespace

KLAdLogManager& KLAdLogManager::sharedInstance()
{
    static auto* const shared = new KLAdLogManager;
    return *shared;
}

void KLAdLogManager::loadLogs()
{
    // The callback of an upload under way is dropped with the old lifetime. It would have cleared
    // the flag, so the flag has to be cleared here, or nothing would be sent again.
    lifetime_.renewLifetime();
    isSendingLog_ = false;
    logs_.clear();
    // With another server there are no days to read, and the memory stays empty.
    for (const QDate day : areForThisServer() ? keptDays() : QList<QDate>()) {
        const QVariantMap file = PropertyList::read(folder().filePath(day.toString(kFileName))).toMap();
        for (const auto& [entity, value] : file.asKeyValueRange()) {
            const QVariantMap record = value.toMap();
            // Records without times are left out, so that a `logs_` that is not empty has
            // something to send.
            if (const QStringList times = record["time"].toStringList(); !times.isEmpty())
                logs_[day][entity] = {record["mid"].toString(), record["type"].toString(),
                                      record["strategy"].toString(), times};
        }
    }
    AdSettings::logsFor.set(AdServer::address());
    // Which drops the files of earlier days, or of another server.
    if (folder().exists())
        saveLogs();
}

void KLAdLogManager::followServer()
{
    if (!areForThisServer())
        loadLogs();
}

void KLAdLogManager::saveLogs()
{
    AdSettings::logsFor.set(AdServer::address());
    QVariantMap files;
    for (const QDate day : keptDays()) {
        QVariantMap file;
        // `value` answers a copy and does not insert a missing day, as `[]` would; an empty day
        // would make `logs_` look as if it had something to send. The copy is named so that it
        // outlives the loop over it.
        for (const auto records = logs_.value(day); const auto& [entity, record] : records.asKeyValueRange()) {
            file[entity] = QVariantMap{{"mid", record.memberId},
                                       {"type", record.type},
                                       {"strategy", record.strategy},
                                       {"time", QVariant(record.times).toList()}};
        }
        // A day without records gets no file, and `replaceFiles` then removes the one it had.
        if (!file.isEmpty())
            files[day.toString(kFileName)] = file;
    }
    adQueue().post([files] { replaceFiles(files); });
}

void KLAdLogManager::logAndSentWithEntity(const QString& entity, const QString& memberId, const QString& type,
                                          const QString& strategy)
{
    if (entity.isEmpty())
        return;
    Record& record = logs_[Clock::today()][entity];
    // The first impression of an entity on a day sets the member, type and strategy; later ones
    // add only their time.
    if (record.times.isEmpty())
        record = {memberId, type, strategy};
    record.times.append(QString::number(Clock::milliseconds()));
    tryToSentLogs();
}

void KLAdLogManager::tryToSentLogs()
{
    if (isSendingLog_ || logs_.isEmpty())
        return;
    // Without a network the records go to the files, and the next impression tries again.
    if (!Reachability::isConnected())
        return saveLogs();

    QJsonArray body;
    for (const auto& records : std::as_const(logs_)) {
        for (const auto& [entity, record] : records.asKeyValueRange()) {
            body.append(QJsonObject{{"entity", entity},
                                    {"advType", record.type},
                                    {"memberid", record.memberId},
                                    {"strategy", record.strategy},
                                    {"imprTime", QJsonArray::fromStringList(record.times)}});
        }
    }
    isSendingLog_ = true;
    const Http::Request upload{.url = AdServer::logAdUrl(),
                               .body = Json::write(body).toUtf8(),
                               .headers = {{"Content-Type", "application/json"}}};
    // The copy fixes what this upload contains, since `logs_` may grow before the answer comes.
    Http::send(lifetime_, upload, [this, sent = logs_](const Http::Response& response) {
        isSendingLog_ = false;
        if (response.status == 200) {
            forget(sent);
            // Sends what was logged meanwhile. The save below is needed after a success too, or
            // the files would bring the sent times back at the next load.
            tryToSentLogs();
        }
        saveLogs();
    });
}

// What was logged during the upload stands behind what was sent, and stays.
void KLAdLogManager::forget(const Logs& sent)
{
    for (const auto& [day, records] : sent.asKeyValueRange()) {
        for (const auto& [entity, record] : records.asKeyValueRange()) {
            QStringList& times = logs_[day][entity].times;
            // Times are only ever appended, so the sent ones are the first in the list. If two
            // were sent and a third was logged meanwhile, removing two from the front leaves the
            // third.
            times.remove(0, record.times.size());
            if (times.isEmpty())
                logs_[day].remove(entity);
        }
        if (logs_[day].isEmpty())
            logs_.remove(day);
    }
}
