#pragma once

#include "ads/client/KLAd.h"
#include "ui/view/View.h"

class KemlinAdView;
class KLImageView;

class KemlinAdViewDelegate {
public:
    virtual ~KemlinAdViewDelegate() = default;

    virtual void klAdViewDidClicked() {}
    /// False leaves the link to the system.
    virtual bool klAdViewAskForOpeningURL(const QString& link) { return false; }
    /// Another picture shows.
    virtual void loadAdsSucess(KemlinAdView& view) {}
    /// Another ad stands here, perhaps with the same picture.
    virtual void klAdViewDidChangeAd() {}
    /// There is no banner, or no picture of it.
    virtual void loadAdsFaild(KemlinAdView& view) {}
    /// For banners that cover the app with a screen of their own, which the app's own never do.
    virtual void willPresentModalView(KemlinAdView& view) {}
    virtual void willDismissModalView(KemlinAdView& view) {}
};

/// Shows the app's own banners, one at a time.
class KemlinAdView : public View {
public:
    static constexpr double kHeight = 50;

    explicit KemlinAdView(KemlinAdViewDelegate& delegate);

    /// Goes on to the next banner. When that has the picture that shows, nothing is reported.
    void loadAD();
    /// The one that shows.
    const KLAd& currentAd() const { return currentAd_; }

private:
    void show(const KLAd& ad);
    void invokeImageLink(const QString& link);

    KemlinAdViewDelegate& delegate_;
    KLImageView* imageView_;
    KLAd currentAd_;
    Lifetime loading_;
};
