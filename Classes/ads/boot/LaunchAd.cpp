/*
 * Runs the launch ad from the moment its picture is decoded until it has faded out: show starts
 * the count of its time, and the button, a key, a tap or a failure leads to close.
 */
#include "ads/boot/LaunchAd.h"

#include "ads/AdParts.h"
#include "ads/boot/BootAdView.h"
#include "stats/StatManager.h"
#include "ui/view/Animation.h"

LaunchAd::LaunchAd() : ad_(add<BootAdView>())
{
    resize(ad_->size());
    ad_->onOpen = [this](const QString& link) {
        close();
        onOpen(link);
    };
}

void LaunchAd::show(const std::optional<KLAdsManager::BootAd>& bootAd)
{
    if (!bootAd)
        return close();
    ad_->onLoaded = [this, bootAd](const QImage& picture) {
        if (picture.isNull())
            return close();
        StatManager::sharedInstance().onBootAdsShowEvent(bootAd->ad.adId.toLongLong());
        bootAd->ad.logSelfShown();
        // Time runs from the picture's arrival, so slow decoding does not shorten the ad.
        MainQueue::after(this, bootAd->interval, [this] { close(); });
    };
    ad_->load(bootAd->ad);
    addSubview(AdParts::makeCornerButton("跳过", [this] { close(); }));
}

bool LaunchAd::keyPressed(const QKeyEvent& key)
{
    close();
    return key.key() == Qt::Key_Escape;
}

// Several things may call this; the flag turns away all but the first, so the fade and onFinished
// come once.
void LaunchAd::close()
{
    // It still covers the screen as it fades: whoever meant to skip it must not press what lies beneath.
    if (!std::exchange(ad_->userInteractionEnabled, false))
        return;
    Animation::run(
        this, Motion::leave, [this] { setAlpha(0); },
        [this](bool) {
            dispose();
            onFinished();
        });
}
