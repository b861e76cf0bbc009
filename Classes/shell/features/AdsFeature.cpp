/*
 * Runs the ads through the app's life. At launch the manager starts and, if a boot ad is ready, a
 * cover hides the first screen; after the first frame that cover shows the ad. The animation is
 * told to start when the ad has finished, or at once when there is none. The manager is shared and
 * outlives this feature, so its timer and delegate follow the feature's life.
 */
#include "ads/AdParts.h"
#include "ads/animation/KLADWebViewController.h"
#include "ads/banner/BannerSlot.h"
#include "ads/boot/LaunchAd.h"
#include "ads/client/KLAdLogManager.h"
#include "ads/client/PreferenceManager.h"
#include "core/NotificationCenter.h"
#include "home/IndexContainerViewController.h"
#include "kit/Routes.h"
#include "settings/Servers.h"
#include "shell/features/Features.h"
#include "util/Notifications.h"

namespace {

/// The boot ad at launch, the animation after it, and the banner.
class AdsFeature : public Feature {
public:
    using Feature::Feature;
    ~AdsFeature() override
    {
        // The manager is a singleton and would keep a pointer to `banner_` after this object is
        // gone.
        manager_.stopTimer();
        manager_.delegate = nullptr;
    }

    void launch() override
    {
        routes().refreshBannerAd = [this] { banner_.setupAdsView(); };
        // The delegate is set before the start, so that the banner misses nothing the manager
        // reports from then on.
        manager_.delegate = &banner_;
        manager_.startAdsManager();
        if (manager_.hasBootAd())
            coverWindow();
    }

    void didAppear() override
    {
        KLAdLogManager::sharedInstance().loadLogs();
        PreferenceManager::sharedInstance().load();
        // A new server means other ads and another place for the logs, so all three parts start
        // over.
        NotificationCenter::observe(this, Servers::kChanged, [this] {
            KLAdLogManager::sharedInstance().followServer();
            manager_.startAdsManager();
            banner_.setupAdsView();
        });

        animation_ = makeScreen<KLADWebViewController>();
        // Asked at the time of showing, so the animation appears only while the dictionary tab is
        // selected and nothing would be interrupted.
        animation_->isWelcome = [this] { return tabs_.selectedTab() == Tab::Dictionary && tabs_.isAtRest(); };
        // Null if the home screen has not been made, and then nobody is handed the animation.
        if (auto* home = tabs_.existingRoot<IndexContainerViewController>(Tab::Dictionary))
            home->setAdWebViewController(animation_);

        // Undoes `coverWindow`; without a cover the screens are opaque already.
        screens()->setAlpha(1);
        const auto bootAd = manager_.getBootAd();
        // `kStartAnimation` is posted here only without a cover. With one, `onFinished` posts it
        // after the ad.
        if (launchAd_)
            launchAd_->show(bootAd);
        else
            NotificationCenter::post(Notifications::kStartAnimation);
    }

    void didResignActive() override
    {
        // Before they are loaded, saving would empty the files.
        if (app.hasAppeared())
            KLAdLogManager::sharedInstance().saveLogs();
    }

    // Nobody sees an ad there.
    void didEnterBackground() override { manager_.stopTimer(); }
    void willEnterForeground() override { manager_.startTimer(); }

    void willTerminate() override
    {
        manager_.stopTimer();
        animation_.reset();
    }

private:
    View* screens() const { return app.window().layer(Window::Layer::Screens); }

    // The ad itself waits for the first frame, and that frame need not paint the screen beneath the cover.
    void coverWindow()
    {
        // The screens turn transparent but stay in place, so nothing of them shows before the ad
        // does.
        screens()->setAlpha(0);
        launchAd_ = app.window().layer(Window::Layer::Overlay)->add<LaunchAd>();
        launchAd_->onOpen = [this](const QString& link) { AdParts::openLink(*tabs_.visibleScreen(), link); };
        launchAd_->onFinished = [] {
            NotificationCenter::post(Notifications::kLaunchingBootAdsShowingFinished);
            NotificationCenter::post(Notifications::kStartAnimation);
        };
    }

    // Declared before `banner_`, which is built from it: members are initialised in the order of
    // declaration.
    KemlinDictTabViewController& tabs_ = app.tabViewController();
    KLAdsManager& manager_ = KLAdsManager::sharedInstance();
    BannerSlot banner_{tabs_};
    std::shared_ptr<KLADWebViewController> animation_;
    QPointer<LaunchAd> launchAd_;
};

} // namespace

std::unique_ptr<Feature> makeAdsFeature(KemlinDictAppDelegate& app)
{
    return std::make_unique<AdsFeature>(app);
}
