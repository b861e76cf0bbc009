/*
 * Slides a boot ad over the home screen and away again, by drag, button or step back. follow moves
 * the stack's frame with the pointer and, at the end of the drag, picks showBootAds or
 * hideBootAds; both go through slideTo, which acts once the frame has arrived. Showing then
 * presents the stack; hiding dismisses it and takes the frame out of the window. An unreadable
 * picture sets isBroken_, which stops drags and showing but not hiding.
 */
#include "ads/boot/KLBootAdsViewController.h"

#include "ads/AdParts.h"
#include "ads/boot/BootAdView.h"
#include "ads/client/AdServer.h"
#include "core/Clock.h"
#include "kit/Routes.h"
#include "stats/DictStatistics.h"
#include "ui/screens/NavigationController.h"
#include "ui/screens/Window.h"
#include "ui/view/Animation.h"

namespace {

constexpr double kWidth = Metric::screenWidth;
/// Points a second above which a drag goes through, however short it was.
constexpr double kFlickSpeed = 5;

} // namespace

KLBootAdsViewController::KLBootAdsViewController(KLAd bootAd) : bootAd_(std::move(bootAd))
{
    setNavigationBarHidden(true);
    setHidesTabBar(true);
    setStatusBarStyle(StatusBarStyle::Hidden);
}

void KLBootAdsViewController::viewDidLoad()
{
    auto* ad = view()->add<BootAdView>();
    // Decoding answers later, so the handlers set below are in time.
    ad->load(bootAd_);
    ad->onOpen = [this](const QString& link) { AdParts::openLink(*this, link); };
    ad->onLoaded = [this](const QImage& picture) {
        picture_ = picture;
        isBroken_ = picture.isNull();
        if (isBroken_)
            hideBootAds();
    };
    view()->addSubview(AdParts::makeCornerButton("关闭", [this] { hideBootAds(); }));
    view()
        ->add<Button>(Picture::named("public_share_normalMode"), "分享", [this] { actionShare(); })
        ->setFrame(kWidth - 63, Metric::screenHeight - 68, 40, 40);
    view()->addGesture<PanGesture>(PanGesture::Axis::Horizontal,
                                   [this](const PanGesture& pan, Gesture::Phase phase) { follow(pan, phase, -1); });
}

bool KLBootAdsViewController::shouldShowAds() const
{
    return !isBroken_ && bootAd_.isAvailableAtDate(Clock::now()) && AdServer::isConfigured();
}

View* KLBootAdsViewController::bootAdsWindow()
{
    // The screen must be in a stack by now, since it is the stack's frame that moves.
    View* frame = navigationController()->frameView();
    if (!frame->superview()) {
        Window::shared()->layer(Window::Layer::Screens)->addSubview(frame);
        frame->setOrigin({-kWidth, 0});
        // Until it is presented, touches and keys belong to the home screen.
        frame->userInteractionEnabled = false;
    }
    return frame;
}

void KLBootAdsViewController::followPull(const PanGesture& pan, Gesture::Phase phase)
{
    follow(pan, phase, 1);
}

void KLBootAdsViewController::follow(const PanGesture& pan, Gesture::Phase phase, int direction)
{
    if (isBroken_)
        return;
    const bool pullsIn = direction > 0;
    // In a window 320 wide, a pull of 100 to the right puts the frame at -220, and a push of 100
    // to the left puts it at -100. A drag the wrong way counts as 0.
    const double way = std::clamp(direction * pan.translation().x(), 0.0, kWidth);
    if (phase == Gesture::Phase::Began || phase == Gesture::Phase::Changed) {
        // The drag takes over from a slide under way, whose end would otherwise present or remove
        // the ad mid-drag.
        sliding_.renewLifetime();
        return bootAdsWindow()->setOrigin({pullsIn ? way - kWidth : -way, 0});
    }
    const bool goesThrough = direction * pan.velocity().x() > kFlickSpeed || way > kWidth / 2;
    // A pull that goes through and a push that does not both end with the ad shown; the other two
    // cases hide it.
    if (goesThrough == pullsIn)
        showBootAds();
    else
        hideBootAds();
}

void KLBootAdsViewController::showBootAds()
{
    if (isBroken_)
        return;
    // The impression counts once the ad has fully arrived, and isActive must be asked before
    // present makes the screen active.
    slideTo(0, [this] {
        // It may only have been let go again.
        if (!isActive())
            bootAd_.logSelfShown();
        present(navigationController()->shared_from_this(), false);
        DictStatistics::logBasicEventWithType(EventType::Show, "lookback_ad");
    });
}

void KLBootAdsViewController::hideBootAds()
{
    slideTo(-kWidth, [this] { leaveWindow(); });
}

void KLBootAdsViewController::leaveWindow()
{
    dismiss(false);
    navigationController()->frameView()->removeFromSuperview();
}

void KLBootAdsViewController::slideTo(double left, std::function<void()> done)
{
    sliding_.renewLifetime();
    View* frame = bootAdsWindow();
    Animation::run(sliding_, Motion::arrive, [=] { frame->setOrigin({left, 0}); }, [done](bool) { done(); });
}

bool KLBootAdsViewController::goBack()
{
    hideBootAds();
    return true;
}

void KLBootAdsViewController::actionShare()
{
    shareOrCopy(*this, {.kind = ShareItem::Kind::Image,
                        .image = picture_,
                        .menu = ShareItem::Menu::BootAd,
                        .statisName = "share_ad",
                        .delegate = this});
}

void KLBootAdsViewController::menuDidSelectedWithSharer(const QString& sharerName)
{
    // At once: a form that is presented over the ad would be taken away with it.
    if (sharerName == "SinaWeiboSharer")
        leaveWindow();
}
