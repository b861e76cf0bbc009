#include "storecore/model/BSComment.h"

#include "core/Clock.h"
#include "core/Json.h"

BSComment BSComment::parseDictionary(const QJsonValue& json)
{
    return {.commentId = Json::text(json["id"]),
            .fromId = Json::text(json["from"]["id"]),
            .userName = encodeUserName(Json::text(json["from"]["name"])),
            .content = Json::text(json["content"]),
            .date = Clock::local(Json::integer(json["time"])),
            .score = int(Json::integer(json["score"]))};
}

QString BSComment::encodeUserName(QString name)
{
    if (name.contains('@')) {
        name = name.section('@', 0, 0);
        if (name.size() >= 3)
            name.replace(name.size() - 3, 2, "**");
    }
    return name.size() > 30 ? name.left(10) + "**" + name.right(5) : name;
}
