/*
 * Ties a horizontal drag to a boot ad screen that is built when a drag first needs it. shouldBegin
 * checks the angle and calls prepareAd, which makes or reuses the screen; from then on the steps
 * of the drag go to its followPull. A change of server drops the screen, and the end of the launch
 * ad brings up a short hint if an ad is there.
 */
#include "ads/boot/BootAdPull.h"

#include "ads/boot/KLBootAdsViewController.h"
#include "ads/client/KLAdsManager.h"
#include "core/NotificationCenter.h"
#include "settings/Servers.h"
#include "ui/controls/ImageView.h"
#include "ui/view/Animation.h"
#include "util/Notifications.h"

using namespace std::chrono_literals;

namespace {

constexpr double kSteepestDegrees = 20;

} // namespace

BootAdPull::BootAdPull(View& area, View& screen) : screen_(screen)
{
    auto* pan =
        area.addGesture<PanGesture>(PanGesture::Axis::Horizontal, [this](const PanGesture& pull, Gesture::Phase phase) {
            bootAdsVC_->followPull(pull, phase);
        });
    // A drag of 100 right and 36 down is at 19.8 degrees and may begin; one to the left is near
    // 180 and may not. prepareAd comes last, so a steep drag builds no screen.
    pan->shouldBegin = [this, pan] {
        const QPointF way = pan->translation();
        return std::abs(qRadiansToDegrees(std::atan2(way.y(), way.x()))) <= kSteepestDegrees && prepareAd();
    };
    NotificationCenter::observe(lifetime_, Notifications::kLaunchingBootAdsShowingFinished,
                                [this] { showBootAdsIndicator(); });
    // The ad belongs to the server that gave it.
    NotificationCenter::observe(lifetime_, Servers::kChanged, [this] {
        // The pointer leads into the stack, so both must go together.
        bootAdsVC_ = nullptr;
        stack_.reset();
    });
}

// The app may run for days, so the screen is kept only as long as its ad is good.
bool BootAdPull::prepareAd()
{
    if (bootAdsVC_ && bootAdsVC_->shouldShowAds())
        return true;
    const auto found = KLAdsManager::sharedInstance().getBootAd();
    if (!found)
        return false;
    const auto screen = makeScreen<KLBootAdsViewController>(found->ad);
    bootAdsVC_ = screen.get();
    stack_ = makeScreen<NavigationController>(screen);
    return true;
}

void BootAdPull::showBootAdsIndicator()
{
    KLAdsManager::sharedInstance().startAdsManager();
    if (!KLAdsManager::sharedInstance().getBootAd())
        return;
    auto* hint = screen_.add<ImageView>(Picture::named("boot_ad_hint"));
    hint->setOrigin({0, Metric::screenHeight - 150});
    hint->setAccessibleName("向右拖动，再看一次广告");
    hint->userInteractionEnabled = false;
    hint->setAlpha(0);
    Animation::run(hint, Motion::move, [hint] { hint->setAlpha(1); });
    MainQueue::after(hint, Motion::move.duration + 3s, [hint] {
        Animation::run(hint, Motion::move, [hint] { hint->setAlpha(0); }, [hint](bool) { hint->dispose(); });
    });
}
