#include "stats/ClientEventLogger.h"

#include "core/Http.h"
#include "core/Json.h"
#include "core/Paths.h"
#include "core/Reachability.h"
#include "settings/DictSettings.h"
#include "settings/Servers.h"
#include "stats/StatManager.h"
#include "util/KLUtils.h"

namespace {

constexpr int kMostWaitingEvents = 15;
const Setting<QString> lastUploadDay{"kLastUpdateDate"};
const Setting<QString> lastDailyLogDay{"DEFAULTS_KEY_FOR_LAST_POST_DAILY_LOG_DATE"};

Http::Request upload(const QString& field, const QJsonArray& events)
{
    const QString query = StatManager::sharedInstance().commonParam() + "&method=batchLog";
    return Http::Request::form(Servers::url(Server::Dictionary, "/appapi/log?" + query),
                               {{field, Json::write(events)}});
}

} // namespace

ClientEventLogger& ClientEventLogger::sharedInstance()
{
    static auto* const shared = new ClientEventLogger;
    return *shared;
}

ClientEventLogger::ClientEventLogger(std::chrono::milliseconds firstUploadDelay)
    : firstUploadDelay_(firstUploadDelay), database_(Paths::documents("logs.db"))
{
}

void ClientEventLogger::logEvent(const ClientEvent& event)
{
    if (event.isCachable())
        queue_.post([this, event] { store(event); });
}

void ClientEventLogger::postInstant(const ClientEvent& event)
{
    Http::send(lifetime_, upload("onlineLog", QJsonArray{event.content()}), {});
}

void ClientEventLogger::postNow(const ClientEvent& event)
{
    const QString query = event.toParam() + StatManager::sharedInstance().commonParam();
    Http::send(lifetime_, {.url = Servers::url(Server::Dictionary, "/appapi/log?" + query), .repeatable = false}, {});
}

void ClientEventLogger::store(const ClientEvent& event)
{
    if (!database_.insertLog(event.content()))
        return;
    const int count = database_.logsCount();
    if (count == 1)
        postLater();
    const bool due = count > kMostWaitingEvents || lastUploadDay() != KLUtils::getToday();
    if (due && Reachability::isConnected())
        post();
}

void ClientEventLogger::postLater()
{
    MainQueue::after(delayedPost_, firstUploadDelay_, [this] { queue_.post([this] { post(); }); });
}

void ClientEventLogger::post()
{
    if (isPosting_ || !Servers::isConfigured())
        return;
    isPosting_ = true;
    delayedPost_.renewLifetime();
    lastUploadDay.set(KLUtils::getToday());
    addDailyLog();

    QJsonArray events;
    std::vector<qint64> ids;
    for (const auto& [id, content] : database_.logs()) {
        ids.push_back(id);
        if (!content.isEmpty())
            events.append(content);
    }
    Http::send(lifetime_, upload("batchLog", events), [this, ids](const Http::Response& response) {
        queue_.post([this, ids, taken = response.status == 200] {
            isPosting_ = false;
            // What came meanwhile is now the beginning of an empty store.
            if (taken && database_.deleteLogs(ids) && database_.logsCount() > 0)
                postLater();
        });
    });
}

void ClientEventLogger::addDailyLog()
{
    if (lastDailyLogDay() == KLUtils::getToday())
        return;
    lastDailyLogDay.set(KLUtils::getToday());

    // The log service knows these words by their misspellings.
    const auto when = [](bool on) { return on ? "always" : "nerver"; };
    const auto& settings = DictSettings::sharedInstance();
    const std::pair<QString, QString> reports[] = {
        {"index_network_setting", when(settings.autoUpdateHomepage.isSet() && settings.autoUpdateHomepage())},
        {"clipborad_setting", when(settings.clipboardQuery())},
        {"webdict_network_setting", when(settings.isAutoWeb())},
        {"background_fetch_setting", when(settings.needBackgroundFetch())},
        {"user_login", settings.authUserId().isEmpty() ? "none" : "login"},
    };
    for (const auto& [name, value] : reports)
        database_.insertLog(ClientEvent(EventType::Other, name).addExtraInfo("type", value).content());
}
