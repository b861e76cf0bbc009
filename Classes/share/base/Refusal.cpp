/*
 * Takes the first error member that is neither empty nor "0"; failing that, a 4xx status counts as
 * a refusal without words.
 */
#include "share/base/Refusal.h"

#include "core/Json.h"

std::optional<QString> refusalIn(const Http::Response& response)
{
    const QJsonValue answer = Json::parse(response.body);
    for (const char* member : {"error_msg", "error", "error_code"}) {
        if (const QString reason = Json::text(answer[member]); !reason.isEmpty() && reason != "0")
            return reason;
    }
    return response.status / 100 == 4 ? std::optional(QString()) : std::nullopt;
}
