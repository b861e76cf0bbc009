/*
 * Reads the plan of the animation ad from the home feed, keeps it in the settings and tells
 * whether now lies within its dates. The address of the dictionary server is saved along with the
 * plan, and loading compares it with the present one, so a change of server makes the plan count
 * as empty.
 */
#include "ads/animation/AdWebViewShowStrategy.h"

#include "core/Clock.h"
#include "core/Json.h"
#include "core/Setting.h"
#include "settings/Servers.h"

namespace {

const Setting<QString> pageUrl{"AdUrlUserDefaultKey"};
const Setting<QString> givenBy{"default_key_ad_animation_from"};
const Setting<QDateTime> playsFrom{"AdPlayStartDateUserDefaultKey"};
const Setting<QDateTime> playsUntil{"AdPlayEndDateUserDefaultDey"};

QDateTime getDateFromString(const QJsonValue& value)
{
    const QString text = Json::text(value);
    // The text must have 12 characters: 202401310930 is 09:30 on 31 January 2024. Other lengths
    // give an invalid date.
    return text.size() == 12 ? Clock::parse(text, "yyyyMMddHHmm") : QDateTime();
}

/// A plan without a date must not inherit that of the plan before it.
void store(const Setting<QDateTime>& setting, const QDateTime& date)
{
    date.isValid() ? setting.set(date) : setting.clear();
}

} // namespace

std::optional<AdWebViewShowStrategy> AdWebViewShowStrategy::paraseToStrategyWithJson(const QByteArray& feedAnswer)
{
    // The first entry of style "start" wins. Its start date is in the title field.
    for (const QJsonValue& entry : Json::parse(feedAnswer)["top"].toArray()) {
        if (entry["style"] == "start")
            return {{Json::text(entry["url"]), getDateFromString(entry["title"]), getDateFromString(entry["endtime"])}};
    }
    return {};
}

AdWebViewShowStrategy AdWebViewShowStrategy::loadStrategyFromLocal()
{
    if (givenBy() != Servers::address(Server::Dictionary))
        return {};
    return {pageUrl(), playsFrom(), playsUntil()};
}

void AdWebViewShowStrategy::saveStrategy() const
{
    givenBy.set(Servers::address(Server::Dictionary));
    pageUrl.set(htmlUrl);
    store(playsFrom, startDate);
    store(playsUntil, endDate);
}

bool AdWebViewShowStrategy::isPlayDate() const
{
    // Both ends count as inside, and a plan that lacks either date is never in its play time.
    return startDate.isValid() && endDate.isValid() && startDate <= Clock::now() && Clock::now() <= endDate;
}
