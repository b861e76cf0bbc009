#include "standin/protocols/EventLog.h"

#include "core/Json.h"

namespace standin {

EventLog::EventLog(StandIn& server)
{
    server.route("/appapi/log", [this](const Request& request) { return take(request); });
}

Reply EventLog::take(const Request& request)
{
    const QJsonValue list = Json::parse((request.form("batchLog") + request.form("onlineLog")).toUtf8());
    if (request.query("method") != "batchLog" || !list.isArray())
        return {.status = 400};
    for (const QJsonValue& event : list.toArray())
        events_.append(event.toObject());
    return {.body = "OK"};
}

} // namespace standin
