#pragma once

#include "ads/banner/KemlinAdView.h"
#include "ads/client/KLAdsManager.h"
#include "ui/screens/TabBarController.h"

/// Decides whether a banner stands on the tab bar. It comes and goes with that bar, so screens without one have none.
/// Each ad counts once a person can see it.
class BannerSlot : public KLAdsDelegate, private KemlinAdViewDelegate {
public:
    explicit BannerSlot(TabBarController& tabs) : tabs_(tabs) {}

    /// Shows the next banner, or none: when there is none, or it was closed too short a while ago.
    void setupAdsView();

private:
    void KLAdsAreDownloaded() override { setupAdsView(); }
    void klAdViewDidClicked() override;
    bool klAdViewAskForOpeningURL(const QString& link) override;
    void loadAdsSucess(KemlinAdView& view) override;
    void loadAdsFaild(KemlinAdView& view) override;
    void klAdViewDidChangeAd() override;

    void makeBanner();
    void placeBanner();
    bool isPointerInTheWay() const;
    void countOnceInSight();
    void removeBanner();
    void closeAds();

    TabBarController& tabs_;
    /// The tabs own it.
    KemlinAdView* banner_ = nullptr;
    /// Present while an ad stands that nobody has seen yet.
    std::unique_ptr<QObject> unseen_;
    Timer glance_;
};
