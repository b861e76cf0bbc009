/*
 * Serves lists of ads, the pages they open, and the addresses that take reports about them. The
 * switches in offer are read anew for each request, so a change shows in the next answer without
 * new routes. Links and pictures are built from the origin of the request and so lead back to this
 * server. Reported impressions arrive at the same address as list requests and add up per entity.
 */
#include "standin/protocols/AdService.h"

#include "core/Clock.h"
#include "core/Json.h"

namespace standin {
namespace {

const char kLandingPage[] = R"(<!doctype html><html lang="zh-CN"><meta charset="utf-8"><title>云图书</title>
<style>
body { margin: 0; font: 15px/23px Inter, "Noto Sans CJK SC", sans-serif; color: #757370 }
img { display: block; width: 100%; aspect-ratio: 1.6 }
h1 { margin: 24px 20px 8px; font: bold 22px/30px "Noto Serif CJK SC", serif; color: #4E4C4A }
p { margin: 0 20px }
a { display: block; margin: 24px 20px; border-radius: 5px; background: #279AEC; color: #fff; font-size: 16px;
    line-height: 40px; text-align: center; text-decoration: none }
</style>
<img alt="" src="/feed/pictures/shelf.png"><h1>今晚，读一个英文故事</h1>
<p>篇幅不长，生词一点就查。</p><a href="%1">去云图书看看</a>)";

// Everything is hidden until the host calls startAnimation, which sets the class that fades the
// parts in. The last transition ends after 0.6 + 0.7 = 1.3 seconds, and the end is reported at 5
// seconds. The page does not define adBridge, so whoever shows it must provide that object before
// the script runs. One arg call fills both places of %1.
const char kAnimationPage[] = R"(<!doctype html><html lang="zh-CN"><meta charset="utf-8">
<style>
body { margin: 0; overflow: hidden; background: #1D2942E6; color: #fff; text-align: center;
       font: 15px/23px Inter, "Noto Sans CJK SC", sans-serif }
main { margin-top: 120px; cursor: pointer }
img { width: 256px; height: 160px; border-radius: 10px }
h1 { margin: 24px 0 8px; font: bold 24px/32px "Noto Serif CJK SC", serif }
p { margin: 0; color: #FBD98A }
main > * { opacity: 0; transform: translateY(16px); transition: 0.7s ease-out }
main > h1 { transition-delay: 0.3s } main > p { transition-delay: 0.6s }
.playing > * { opacity: 1; transform: none }
</style>
<main><img alt="" src="%1/feed/pictures/camp.png"><h1>睡前十分钟</h1><p>云图书 · 读一个英文故事 ›</main>
<script>
const main = document.querySelector('main')
adBridge.registerHandler('setAnimationViewSize', size => document.body.style.width = size.viewWidth + 'px')
adBridge.registerHandler('startAnimation', () => {
    main.className = 'playing'
    setTimeout(() => adBridge.callHandler('animationDidEnd'), 5000)
})
main.onclick = () => adBridge.callHandler('adUrlClicked', { AdContentUrlKey: '%1/ads/store' })
</script>)";

constexpr auto kStoreLink = "kldict://carvile/detail?id=3001";

/// Everything runs from the start of this month until the end of the next.
QDateTime campaignStart()
{
    // On the 17th this adds 1 - 17 = -16 days, which is the 1st, and takes the start of that day
    // in the clock's time zone.
    return Clock::today().addDays(1 - Clock::today().day()).startOfDay(Clock::timeZone());
}

QDateTime campaignEnd()
{
    // Midnight after the last day of next month: a campaign that starts on 1 May ends as 1 July
    // begins.
    return campaignStart().addMonths(2);
}

// The entity ties an ad together: it names the picture file and marks the addresses for showing
// and closing. Times are sent as strings of milliseconds since the epoch.
QJsonObject adOf(const QString& origin, int number, const QString& entity)
{
    return {{"advId", QString::number(number)},
            {"entity", entity},
            {"advType", "pic"},
            {"mimeSrc", origin + "/feed/pictures/" + entity + ".png"},
            {"startTime", QString::number(campaignStart().toMSecsSinceEpoch())},
            {"endTime", QString::number(campaignEnd().toMSecsSinceEpoch())},
            {"link", origin + "/ads/store"},
            {"monitorUrl", origin + "/ads/shown?entity=" + entity},
            {"closeLink", origin + "/ads/closed?entity=" + entity}};
}

} // namespace

AdService::AdService(StandIn& server)
{
    server.route("/imp/request.s", [this](const Request& request) {
        return request.query("op") == "ms" ? takeLog(request) : list(request);
    });
    server.route("/ads/store", [](const Request&) { return Reply::html(QString(kLandingPage).arg(kStoreLink)); });
    server.route("/ads/animation",
                 [](const Request& request) { return Reply::html(QString(kAnimationPage).arg(request.origin)); });
    // These merely have to answer. The impression counts come from the logs that takeLog reads,
    // not from here.
    for (const char* path : {"/ads/shown", "/ads/closed"})
        server.route(path, [](const Request&) { return Reply(); });
    server.route("/dp/ads", [](const Request&) { return Reply{.body = "云图书：每天十分钟，读一个英文故事"}; });
}

Reply AdService::list(const Request& request) const
{
    const bool isBoot = request.query("memberid") == "420";
    // A kind that is not offered gives an empty array, not a slot without ads.
    if (!(isBoot ? offer.bootAd : offer.banners))
        return Reply::json(QJsonArray());
    QJsonObject slot{{"memberId", request.query("memberid")}};
    if (isBoot) {
        slot["ads"] = QJsonArray{adOf(request.origin, 1, "ad-boot")};
    } else {
        slot["ads"] = QJsonArray{adOf(request.origin, 2, "ad-stories"), adOf(request.origin, 3, "ad-reading")};
        slot["bannerType"] = "kemlin";
        slot["reappearTime"] = "86400";
    }
    return Reply::json(QJsonArray{slot});
}

Reply AdService::takeLog(const Request& request)
{
    const QJsonValue records = Json::parse(request.body);
    // A record counts once for each time it lists, so three entries in imprTime add 3. A body that
    // is no array gives an empty loop, leaves the counts alone and is answered with 400.
    for (const QJsonValue& record : records.toArray())
        impressions_[record["entity"].toString()] += int(record["imprTime"].toArray().size());
    return {.status = records.isArray() ? 200 : 400};
}

QJsonArray AdService::animationPlans(const QString& origin) const
{
    if (!offer.animation)
        return {};
    // Unlike the ads, the plan gives its times as digits down to the minute. The title is the
    // campaign's start, so it stays the same for a month and then changes.
    return {QJsonObject{{"style", "start"},
                        {"url", origin + "/ads/animation"},
                        {"title", campaignStart().toString("yyyyMMddHHmm")},
                        {"endtime", campaignEnd().toString("yyyyMMddHHmm")}}};
}

} // namespace standin
