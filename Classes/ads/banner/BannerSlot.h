#pragma once

#include "ui/screens/TabBarController.h"

class KemlinAdView;

/// Decides whether a banner stands on the tab bar. It comes and goes with that bar, so screens without one have none.
class BannerSlot {
public:
    explicit BannerSlot(TabBarController& tabs) : tabs_(tabs) {}

    /// Shows the next banner, or none: when there is none, or it was closed too short a while ago.
    void setupAdsView();

private:
    void makeBanner();
    void removeBanner();
    void closeAds();

    TabBarController& tabs_;
    /// The tabs own it.
    KemlinAdView* banner_ = nullptr;
};
