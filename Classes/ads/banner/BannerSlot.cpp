#include "ads/banner/BannerSlot.h"

#include "ads/AdParts.h"
#include "ads/banner/KemlinAdView.h"
#include "ads/client/AdSettings.h"
#include "core/Clock.h"
#include "core/NotificationCenter.h"
#include "stats/DictStatistics.h"
#include "util/Notifications.h"

void BannerSlot::setupAdsView()
{
    const Setting<double>& closedAt = AdSettings::bannerClosedAt;
    if (closedAt.isSet() && Clock::seconds() - closedAt() >= AdSettings::adReappearInteval())
        closedAt.clear();
    if (closedAt.isSet() || AdSettings::adType() != BannerSource::Own)
        return removeBanner();
    if (!banner_)
        makeBanner();
    banner_->loadAD();
}

void BannerSlot::makeBanner()
{
    banner_ = tabs_.own<KemlinAdView>();
    auto* close = banner_->add<Button>(Picture::named("ad_banner_close"), "关闭广告", [this] { closeAds(); });
    close->setFrame(banner_->width() - 30, 2, 26, 26);

    banner_->onLoadAdsSucess = [this] {
        tabs_.setAccessory(banner_, [this] { closeAds(); });
        NotificationCenter::post(Notifications::kAdsLoadSuccess);
    };
    banner_->onLoadAdsFaild = [this] {
        removeBanner();
        NotificationCenter::post(Notifications::kAdsLoadFail);
    };
    banner_->onClicked = [this](const QString& link) {
        DictStatistics::logBasicBannerAdClickEvent("pic", tabs_.selectedTitle());
        AdParts::openLink(*tabs_.visibleScreen(), link);
    };
}

void BannerSlot::removeBanner()
{
    if (!banner_)
        return;
    tabs_.setAccessory(nullptr);
    std::exchange(banner_, nullptr)->dispose();
}

void BannerSlot::closeAds()
{
    DictStatistics::logBasicBannerAdCloseEvent(tabs_.selectedTitle());
    DictStatistics::logBasicEventWithType(EventType::Action, "ad_banner_close");
    AdSettings::bannerClosedAt.set(Clock::seconds());
    banner_->currentAd().closeAd();
    removeBanner();
}
