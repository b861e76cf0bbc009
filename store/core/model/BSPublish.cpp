/*
 * Turns one JSON entry into a plain record: the texts go through Json, and the number under "time"
 * becomes a date in local time.
 */
#include "storecore/model/BSPublish.h"

#include "core/Clock.h"
#include "core/Json.h"

BSPublish BSPublish::parseDictionary(const QJsonValue& json)
{
    return {.publishId = Json::text(json["id"]),
            .podcastId = Json::text(json["podcastId"]),
            .title = Json::text(json["title"]),
            .brief = Json::text(json["brief"]),
            .thumbnail = Json::text(json["thumbnail"]),
            .href = Json::text(json["href"]),
            .type = Json::text(json["type"]),
            .date = Clock::local(Json::integer(json["time"]))};
}
