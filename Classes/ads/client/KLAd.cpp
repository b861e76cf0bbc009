/*
 * Turns one ad between three forms: an entry of the server's reply, a struct in memory, and a map
 * that can be stored. `parseReply` fills an ad from the reply, and `getDictionary` and
 * `parseFormDictionary` write and read the stored form through one shared table of keys. The
 * remaining methods answer from the fields alone whether the ad is running and where its picture
 * lies, or report an impression or a closing by requests whose outcome is not looked at.
 */
#include "ads/client/KLAd.h"

#include "ads/client/KLAdLogManager.h"
#include "core/Clock.h"
#include "core/Http.h"
#include "core/Json.h"
#include "util/DictUtils.h"
#include "util/Md5.h"

namespace {

// There are no milliseconds in it: a time of 12:00:00.500 is stored as 12:00:00, so an ad that was
// read back may not equal the one that was stored.
constexpr auto kStoredTime = "yyyy-MM-dd HH:mm:ss";

constexpr std::pair<const char*, QString KLAd::*> kStoredTexts[] = {
    {"id", &KLAd::adId},       {"link", &KLAd::clickUrl}, {"img", &KLAd::imageUrl},    {"type", &KLAd::advType},
    {"entity", &KLAd::entity}, {"mid", &KLAd::memberId},  {"clink", &KLAd::closeLink}, {"monitor", &KLAd::monitorUrl},
};

QDateTime timeOfReply(const QJsonValue& milliseconds)
{
    return Json::text(milliseconds).isEmpty() ? QDateTime() : Clock::local(Json::integer(milliseconds));
}

/// The address may be a third party's, who has no business with the app's cookies.
void ping(const QString& address)
{
    if (!address.isEmpty())
        Http::send(Owner::app(), {.url = address, .cookies = false, .maxBytes = 64 << 10, .repeatable = false}, {});
}

} // namespace

KLAd KLAd::parseReply(const QJsonObject& entry, const QString& memberId, bool isBootAd)
{
    // A banner gets no start time and a boot ad no closing link, even if the entry has them. A
    // banner is therefore never available in the sense of `isAvailableAtDate`.
    return {.adId = Json::text(entry["advId"]),
            .clickUrl = Json::text(entry["link"]),
            .startTime = isBootAd ? timeOfReply(entry["startTime"]) : QDateTime(),
            .endTime = timeOfReply(entry["endTime"]),
            .advType = Json::text(entry["advType"]),
            .entity = Json::text(entry["entity"]),
            .memberId = memberId,
            .closeLink = isBootAd ? QString() : Json::text(entry["closeLink"]),
            .monitorUrl = Json::text(entry["monitorUrl"]),
            .imageUrl = Json::text(entry["mimeSrc"]),
            .isBootAd = isBootAd};
}

// The kind is not part of the stored map, so the caller must pass the one under which the ad was
// stored.
KLAd KLAd::parseFormDictionary(const QVariantMap& stored, bool isBootAd)
{
    KLAd ad{.startTime = Clock::parse(stored["start"].toString(), kStoredTime),
            .endTime = Clock::parse(stored["end"].toString(), kStoredTime),
            .isBootAd = isBootAd};
    for (const auto& [key, field] : kStoredTexts)
        ad.*field = stored[key].toString();
    return ad;
}

QVariantMap KLAd::getDictionary() const
{
    QVariantMap stored{{"start", startTime.toString(kStoredTime)}, {"end", endTime.toString(kStoredTime)}};
    for (const auto& [key, field] : kStoredTexts)
        stored.insert(key, this->*field);
    return stored;
}

QString KLAd::imagePath() const
{
    return imageUrl.isEmpty() ? QString() : DictUtils::getImagePath() + '/' + Md5::encode(imageUrl).toLower() + ".jpg";
}

bool KLAd::imageDownloaded() const
{
    // An ad without a picture has an empty path, which is no file, so the answer is false.
    return QFileInfo(imagePath()).isFile();
}

bool KLAd::isAvailableAtDate(const QDateTime& date) const
{
    // Both times are needed, and both bounds are exclusive.
    return startTime.isValid() && endTime.isValid() && startTime < date && date < endTime;
}

bool KLAd::isShownTodayOrTomorrow() const
{
    if (!startTime.isValid() || !endTime.isValid())
        return false;
    // The two dates are put in order first, then compared with today and tomorrow. On the 10th, an
    // ad from the 11th to the 15th counts, and one that starts on the 12th does not.
    const auto [first, last] = std::minmax({startTime.date(), endTime.date()});
    return last >= Clock::today() && first <= Clock::today().addDays(1);
}

void KLAd::logSelfShown() const
{
    KLAdLogManager::sharedInstance().logAndSentWithEntity(entity, memberId, advType, isBootAd ? "preAd" : "newAd");
    ping(monitorUrl);
}

void KLAd::closeAd() const
{
    ping(closeLink);
}
