#pragma once

#include "ui/screens/NavigationController.h"

class KLBootAdsViewController;

/// Lets a drag to the right over `area` pull the day's boot ad in, and hints at that after the ad has shown at launch.
class BootAdPull {
public:
    /// The hint appears in `screen`. Both views outlive this object, or go with it.
    BootAdPull(View& area, View& screen);

private:
    bool prepareAd();
    void showBootAdsIndicator();

    View& screen_;
    std::shared_ptr<NavigationController> stack_;
    KLBootAdsViewController* bootAdsVC_ = nullptr;
    Lifetime lifetime_;
};
