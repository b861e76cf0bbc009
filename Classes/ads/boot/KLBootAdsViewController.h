#pragma once

#include "ads/client/KLAd.h"
#include "kit/ShareItem.h"
#include "ui/screens/ViewController.h"

/// The day's boot ad, to be looked at again. It is the root of a stack of its own, which waits left of the window, is
/// pulled in over the home screen, and counts as presented for as long as it covers that.
class KLBootAdsViewController : public ViewController, private KLShareMenuDelegate {
public:
    explicit KLBootAdsViewController(KLAd bootAd);

    /// False once the ad has ended, or its picture has turned out to be unreadable.
    bool shouldShowAds() const;
    /// Follows a drag to the right; when that ends, slides in or out.
    void followPull(const PanGesture& pan, Gesture::Phase phase);
    void showBootAds();
    void hideBootAds();

    bool goBack() override;

protected:
    void viewDidLoad() override;

private:
    /// The stack's view, which is in the window only while some of it shows.
    View* bootAdsWindow();
    /// `direction` is 1 for a drag that brings the ad in, and -1 for one that takes it away.
    void follow(const PanGesture& pan, Gesture::Phase phase, int direction);
    void slideTo(double left, std::function<void()> done);
    void leaveWindow();
    void actionShare();
    void menuDidSelectedWithSharer(const QString& sharerName) override;

    const KLAd bootAd_;
    QImage picture_;
    bool isBroken_ = false;
    Lifetime sliding_;
};
