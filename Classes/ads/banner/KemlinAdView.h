#pragma once

#include "ads/client/KLAd.h"
#include "ui/view/View.h"

class KLImageView;

/// Shows the app's own banners, one at a time.
class KemlinAdView : public View {
public:
    static constexpr double kHeight = 50;

    KemlinAdView();

    /// Another picture shows.
    std::function<void()> onLoadAdsSucess;
    /// There is no banner, or no picture of it.
    std::function<void()> onLoadAdsFaild;
    std::function<void(const QString& link)> onClicked;

    /// Goes on to the next banner. When that has the picture that shows, nothing is reported.
    void loadAD();
    /// The one that shows.
    const KLAd& currentAd() const { return currentAd_; }

private:
    void show(const KLAd& ad);

    KLImageView* imageView_;
    KLAd currentAd_;
    Lifetime loading_;
};
