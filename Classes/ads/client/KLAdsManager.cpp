/*
 * Loads the stored ad lists, renews them from the server on a timer, and picks the ad to show. A
 * tick leads to `checkAds`, which fetches the boot list, then the banner list, then the pictures
 * one by one, and finally tells the delegate. Each list that arrives replaces the one in memory
 * and is saved on the ad queue together with the other. Requests and pictures of a check hang on
 * `check_`, so renewing that lifetime breaks off the whole chain. `lastRequestTime_` moves on only
 * when both lists came, which lets a failed check be repeated early.
 */
#include "ads/client/KLAdsManager.h"

#include "ads/client/AdPictures.h"
#include "ads/client/AdQueue.h"
#include "ads/client/AdServer.h"
#include "ads/client/AdSettings.h"
#include "core/Clock.h"
#include "core/Http.h"
#include "core/Json.h"
#include "core/Paths.h"
#include "core/PropertyList.h"
#include "core/Reachability.h"
#include "util/KLUtils.h"

#include <QRandomGenerator>

using namespace std::chrono_literals;

namespace {

constexpr auto kFirstCheck = 5s;
constexpr auto kCheckInterval = 300s;
/// A minute short of the hour, so that the twelfth tick is not missed by a moment.
constexpr qint64 kSecondsBetweenMobileChecks = 3540;
constexpr int kLongBootAdsPerDay = 3;
/// The lists are read before the first frame, so they are kept small.
constexpr qint64 kLargestReply = 256 << 10;
constexpr qsizetype kMostAds = 32;

const Setting<QString> bootAdDay{"show_boot_ad_date"};
const Setting<int> bootAdsOfDay{"show_boot_ad_time"};

QString listPath(bool isBoot)
{
    return Paths::documents(isBoot ? "boot.ads" : "banner.ads");
}

QList<KLAd> readList(bool isBoot)
{
    QList<KLAd> ads;
    for (const QVariant& stored : PropertyList::read(listPath(isBoot)).toList()) {
        if (stored.typeId() == QMetaType::QVariantMap)
            ads.append(KLAd::parseFormDictionary(stored.toMap(), isBoot));
    }
    return ads;
}

void writeList(const QList<KLAd>& ads, bool isBoot)
{
    QVariantList stored;
    for (const KLAd& ad : ads)
        stored.append(ad.getDictionary());
    PropertyList::write(listPath(isBoot), stored);
}

QList<KLAd> adsOf(const QJsonValue& slot, bool isBoot)
{
    QList<KLAd> ads;
    // A slot that is missing or no object has no "ads", which reads as an empty array and gives an
    // empty list.
    for (const QJsonValue& entry : slot["ads"].toArray()) {
        if (entry.isObject() && ads.size() < kMostAds)
            ads.append(KLAd::parseReply(entry.toObject(), Json::text(slot["memberId"]), isBoot));
    }
    return ads;
}

BannerSource sourceOf(const QString& bannerType)
{
    static const QHash<QString, BannerSource> sources = {{"kemlin", BannerSource::Own},
                                                         {"net2", BannerSource::Network2},
                                                         {"net3", BannerSource::Network3},
                                                         {"net4", BannerSource::Network4}};
    // An unknown or missing type becomes `None`, and `parseBannerAds` then empties the list of own
    // banners.
    return sources.value(bannerType, BannerSource::None);
}

} // namespace

KLAdsManager& KLAdsManager::sharedInstance()
{
    static auto* const shared = new KLAdsManager;
    return *shared;
}

void KLAdsManager::startAdsManager()
{
    // Stopping first makes a second call harmless to the first: no old timer or request goes on
    // beside the new ones.
    stopTimer();
    loadAds();
    if (!AdServer::isConfigured())
        return;
    AdPictures::clearOverdueDownloadedImage();
    // Without a last time, `startTimer` plans the early check and does not wait for the first
    // tick.
    lastRequestTime_ = {};
    startTimer();
}

void KLAdsManager::startTimer()
{
    if (!AdServer::isConfigured())
        return;
    timer_.repeat(kCheckInterval, [this] { timerFired(); });
    // A restart 120 seconds after a complete check waits for the regular tick; one after 300
    // seconds or more checks in five seconds.
    if (!lastRequestTime_.isValid() || lastRequestTime_.secsTo(Clock::now()) >= kCheckInterval.count())
        MainQueue::after(check_, kFirstCheck, [this] { timerFired(); });
}

void KLAdsManager::stopTimer()
{
    timer_.stop();
    check_.renewLifetime();
    missingPicture_.renewLifetime();
}

void KLAdsManager::loadAds()
{
    // Lists that came from another server are ignored, not deleted; the next save overwrites them.
    const bool areOurs = AdServer::isConfigured() && AdSettings::listsFrom() == AdServer::address();
    bootAds_ = areOurs ? readList(true) : QList<KLAd>();
    setBannerAds(areOurs ? readList(false) : QList<KLAd>());
}

void KLAdsManager::saveAds() const
{
    AdSettings::listsFrom.set(AdServer::address());
    // The queue gets copies, so that the lists may change here while the old ones are being
    // written.
    adQueue().post([boot = bootAds_, banners = bannerAds_] {
        writeList(boot, true);
        writeList(banners, false);
    });
}

// ---- Checking

void KLAdsManager::timerFired()
{
    // On a mobile network the tick 3300 seconds after a complete check still finds the lists
    // fresh, and the one at 3600 does not. On Wi-Fi every tick checks.
    const bool isFresh =
        lastRequestTime_.isValid() && lastRequestTime_.secsTo(Clock::now()) < kSecondsBetweenMobileChecks;
    if (Reachability::isWiFi() || (Reachability::isConnected() && !isFresh))
        checkAds();
}

void KLAdsManager::checkAds()
{
    // Ends an earlier check that is still running, and the planned early one, so that two never
    // change the lists in turns.
    check_.renewLifetime();
    fetchList(AdServer::bootAdUrl(), &KLAdsManager::parseBootAds, [this](bool hasBootAds) {
        // The banners are asked for even if the boot ads failed.
        fetchList(AdServer::bannerAdUrl(), &KLAdsManager::parseBannerAds, [this, hasBootAds](bool hasBanners) {
            if (hasBootAds && hasBanners)
                lastRequestTime_ = Clock::now();
            QList<KLAd> wanted = bannerAds_;
            // Banner pictures are fetched on any network, but on a mobile one those of boot ads
            // only if the ad runs today or tomorrow.
            std::ranges::copy_if(bootAds_, std::back_inserter(wanted),
                                 [](const KLAd& ad) { return Reachability::isWiFi() || ad.isShownTodayOrTomorrow(); });
            downloadImages(wanted);
        });
    });
}

void KLAdsManager::fetchList(const QUrl& url, Parser parse, std::function<void(bool)> done)
{
    Http::send(check_, {.url = url, .maxBytes = kLargestReply}, [=, this](const Http::Response& response) {
        // A failed response becomes a null value, which is no array, so the lists stay as they
        // are.
        const QJsonValue reply = response.ok() ? Json::parse(response.body) : QJsonValue();
        if (reply.isArray()) {
            (this->*parse)(reply.toArray());
            saveAds();
        }
        // A good response with an empty body also counts as an answer, but changes nothing.
        done(reply.isArray() || (response.ok() && response.body.isEmpty()));
    });
}

void KLAdsManager::parseBootAds(const QJsonArray& reply)
{
    // An empty array clears the list, since its first element is undefined and yields no ads. A
    // first element without an array of ads leaves the list alone.
    if (reply.isEmpty() || reply.at(0)["ads"].isArray())
        bootAds_ = adsOf(reply.at(0), true);
}

void KLAdsManager::parseBannerAds(const QJsonArray& reply)
{
    const QJsonValue slot = reply.at(0);
    // After an empty reply the slot is undefined, so the method returns below with the stored
    // source and interval untouched.
    if (reply.isEmpty())
        setBannerAds({});
    if (!slot.isObject())
        return;
    if (!slot["reappearTime"].isUndefined())
        AdSettings::adReappearInteval.set(Json::number(slot["reappearTime"]));
    const BannerSource source = sourceOf(slot["bannerType"].toString());
    AdSettings::adType.set(source);
    // Own banners are dropped when another source is named. If the source is the own one but "ads"
    // is missing, the old list stays.
    if (source != BannerSource::Own)
        setBannerAds({});
    else if (slot["ads"].isArray())
        setBannerAds(adsOf(slot, false));
}

void KLAdsManager::setBannerAds(QList<KLAd> ads)
{
    bannerAds_ = std::move(ads);
    // Starts at a random place, so that the first banner is not the same one after every load.
    bannerIndex_ = bannerAds_.isEmpty() ? 0 : QRandomGenerator::global()->bounded(int(bannerAds_.size()));
}

// One after the other: they are in no hurry, and a shared picture is fetched once.
void KLAdsManager::downloadImages(QList<KLAd> ads)
{
    // Each finished download calls this again with the rest of the list. An empty list ends the
    // chain, so the delegate is told even when there was nothing to fetch.
    if (!ads.isEmpty())
        AdPictures::downloadImageForAd(check_, ads.first(), [this, ads] { downloadImages(ads.sliced(1)); });
    else if (delegate)
        delegate->KLAdsAreDownloaded();
}

// ---- Handing out

const KLAd* KLAdsManager::getTodayBootAd() const
{
    // The first running ad in the server's order wins. The pointer leads into `bootAds_` and must
    // not be kept beyond a change of that list.
    const auto ad =
        std::ranges::find_if(bootAds_, [](const KLAd& each) { return each.isAvailableAtDate(Clock::now()); });
    return ad == bootAds_.end() ? nullptr : &*ad;
}

bool KLAdsManager::hasBootAd() const
{
    const KLAd* ad = getTodayBootAd();
    return ad && ad->imageDownloaded();
}

std::optional<KLAdsManager::BootAd> KLAdsManager::getBootAd()
{
    const KLAd* ad = getTodayBootAd();
    if (!ad)
        return {};
    if (!ad->imageDownloaded()) {
        // Asking again replaces the earlier request for a missing picture. It has its own
        // lifetime, so that a new check does not cancel it.
        missingPicture_.renewLifetime();
        AdPictures::downloadImageForAd(missingPicture_, *ad);
        return {};
    }
    // The count belongs to the stored day and starts from 0 on another. The first three ads of a
    // day find 0, 1 and 2 and stay three seconds; the fourth finds 3 and stays one.
    const int shown = bootAdDay() == KLUtils::getToday() ? bootAdsOfDay() : 0;
    bootAdDay.set(KLUtils::getToday());
    bootAdsOfDay.set(shown + 1);
    return BootAd{*ad, shown < kLongBootAdsPerDay ? 3s : 1s};
}

std::optional<KLAd> KLAdsManager::getBannerAd()
{
    // A banner without an end time never expires.
    if (bannerAds_.removeIf([](const KLAd& ad) { return ad.endTime.isValid() && ad.endTime < Clock::now(); }) > 0)
        saveAds();
    if (bannerAds_.isEmpty())
        return {};
    // The index may lie beyond the list once expired banners are gone. With index 4 and three
    // banners left, 5 is too large and the turn begins again at 0.
    if (++bannerIndex_ >= bannerAds_.size())
        bannerIndex_ = 0;
    return bannerAds_[bannerIndex_];
}
