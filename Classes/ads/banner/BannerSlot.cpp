#include "ads/banner/BannerSlot.h"

#include "ads/AdParts.h"
#include "ads/client/AdSettings.h"
#include "core/Clock.h"
#include "core/NotificationCenter.h"
#include "stats/DictStatistics.h"
#include "ui/screens/Window.h"
#include "util/Notifications.h"

#include <QCursor>

namespace {

constexpr std::chrono::milliseconds kPointerPoll{500};
/// What has moved into sight is at rest by then.
constexpr std::chrono::milliseconds kGlance{500};

} // namespace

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
    banner_ = tabs_.own<KemlinAdView>(static_cast<KemlinAdViewDelegate&>(*this));
    auto* close = banner_->add<Button>(Picture::named("ad_banner_close"), "关闭广告", [this] { closeAds(); });
    close->setFrame(banner_->width() - 30, 2, 26, 26);
}

void BannerSlot::loadAdsSucess(KemlinAdView&)
{
    placeBanner();
    NotificationCenter::post(Notifications::kAdsLoadSuccess);
}

void BannerSlot::loadAdsFaild(KemlinAdView&)
{
    removeBanner();
    NotificationCenter::post(Notifications::kAdsLoadFail);
}

void BannerSlot::placeBanner()
{
    if (!banner_->superview() && isPointerInTheWay())
        MainQueue::after(banner_, kPointerPoll, [this] { placeBanner(); });
    else
        tabs_.setAccessory(banner_, [this] { closeAds(); });
}

// The banner takes the place of the last row, and lifts a toolbar: a click that is aimed at either would miss.
bool BannerSlot::isPointerInTheWay() const
{
    constexpr double kHeight = KemlinAdView::kHeight + Metric::toolbar;
    const QRectF changing(0, Metric::screenHeight - Metric::tabBar - kHeight, Metric::screenWidth, kHeight);
    return !tabs_.visibleScreen()->hidesTabBar() && changing.contains(tabs_.view()->mapFromGlobal(QCursor::pos()));
}

// ---- Impressions

// Whatever brings a banner into sight (a return to the tabs, or to the window) draws a frame. Behind a closed window,
// or under a book, none is drawn or the banner is still out of sight.
void BannerSlot::klAdViewDidChangeAd()
{
    unseen_ = std::make_unique<QObject>();
    QObject::connect(Window::shared(), &QQuickWindow::frameSwapped, unseen_.get(), [this] {
        if (!glance_.isActive())
            glance_.start(kGlance, [this] { countOnceInSight(); });
    });
    Window::shared()->update();
}

void BannerSlot::countOnceInSight()
{
    const Window& window = *Window::shared();
    // As it is while a boot ad or an animation plays.
    const bool isCovered = std::ranges::any_of(window.layer(Window::Layer::Overlay)->subviews(), &View::isShowing);
    if (!unseen_ || isCovered || !tabs_.isActive() || !banner_->isShowing() || !window.isExposed())
        return;
    unseen_.reset();
    banner_->currentAd().logSelfShown();
}

// ---- The person's hand

void BannerSlot::klAdViewDidClicked()
{
    DictStatistics::logBasicBannerAdClickEvent("pic", tabs_.selectedTitle());
}

bool BannerSlot::klAdViewAskForOpeningURL(const QString& link)
{
    return AdParts::openInBrowser(*tabs_.visibleScreen(), link);
}

void BannerSlot::removeBanner()
{
    if (!banner_)
        return;
    unseen_.reset();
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
