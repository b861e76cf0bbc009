#include "home/FeedFormat.h"

#include "core/Json.h"

namespace {

using Type = IndexDataItem::Type;

/// Far more than a day has, and than a card or an address needs.
constexpr Json::Limits kLimits{.elements = 200, .letters = 2000};

Type typeOfStyle(const QString& style)
{
    static const QHash<QString, Type> types = {{"adv_daily", Type::Daily},      {"daily", Type::Daily},
                                               {"article", Type::Article},      {"book", Type::Book},
                                               {"clear", Type::Clear},          {"clear_by_id", Type::ClearById},
                                               {"2ndframe", Type::SecondFrame}, {"3rdframe", Type::ThirdFrame}};
    return types.value(style, Type::Other);
}

} // namespace

std::optional<FeedFormat::Answer> FeedFormat::parseObjectFromJSON(const QByteArray& json)
{
    static const QRegularExpression day(R"(\d{4}-\d{2}-\d{2})");
    const QJsonValue root = Json::parseWithin(json, kLimits);
    if (!root.isObject())
        return {};

    Answer answer;
    const QJsonObject object = root.toObject();
    for (auto field = object.begin(); field != object.end(); ++field) {
        const QJsonArray entries = field.value().toArray();
        if (field.key().contains(day)) {
            for (const QJsonValue& entry : entries) {
                if (const auto item = parseItem(entry, field.key()); item && answer.items.size() < kLimits.elements)
                    answer.items.append(*item);
            }
        } else if (field.key() == "top") {
            answer.top.emplace();
            // An entry of the style "start" is no card but the plan of an advertisement.
            std::copy_if(entries.begin(), entries.end(), std::back_inserter(*answer.top),
                         [](const QJsonValue& entry) { return entry.isObject() && entry["style"] != "start"; });
        }
    }
    return answer;
}

std::optional<IndexDataItem> FeedFormat::parseItem(const QJsonValue& entry, const QString& date)
{
    if (!entry.isObject())
        return {};
    const QString style = Json::text(entry["style"]);
    IndexDataItem item{.item_id = Json::text(entry["id"]),
                       .date = date,
                       .type = typeOfStyle(style),
                       .type_name = style,
                       .en_desc = Json::text(entry["title"]),
                       .cn_desc = Json::text(entry["summary"]),
                       .img_url = Json::text(entry["image-mobile"]),
                       .display_name = Json::text(entry["type"]),
                       .info_time = Json::text(entry["time"]),
                       .version = static_cast<int>(Json::integer(entry["version"])),
                       .injectJS = Json::integer(entry["injectjs"]) > 0};
    if (item.type == Type::Daily) {
        item.target_url = Json::text(entry["voice"]);
        item.data_size = Json::text(entry["voice_size"]);
        item.ad_url = style == "adv_daily" ? Json::text(entry["url"]) : QString();
    } else if (item.type != Type::ClearById) {
        item.target_url = Json::text(entry["url"]);
    }
    return item;
}

std::optional<QList<IndexAppDataItem>> FeedFormat::parseAppList(const QByteArray& json)
{
    const QJsonValue root = Json::parseWithin(json, kLimits);
    if (!root.isObject())
        return {};
    const QJsonArray apps = root["data"].toArray();
    const QJsonValue positions = root["positions"];
    QList<IndexAppDataItem> list;
    for (qsizetype index = 0; index < apps.size(); ++index) {
        const QJsonValue app = apps[index];
        if (!app.isObject() || (positions.isArray() && index >= positions.toArray().size()))
            continue;
        list.append({{.item_id = Json::text(app["packageName"]),
                      .type = Type::App,
                      .en_desc = Json::text(app["appName"]),
                      .cn_desc = Json::text(app["description"]),
                      .img_url = Json::text(app["homepage-image"]),
                      .target_url = Json::text(app["url"]),
                      .display_name = "立即安装"},
                     static_cast<int>(Json::integer(positions[index]))});
    }
    return list;
}
