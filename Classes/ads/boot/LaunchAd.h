#pragma once

#include "ads/client/KLAdsManager.h"
#include "ui/view/View.h"

class BootAdView;

/// The boot ad that covers the window at launch, while the app beneath it is ready all the same. It goes after its
/// time, or at any key: Escape only closes it, and what is typed goes on to the screen.
class LaunchAd : public View {
public:
    /// At first it shows only the app's name.
    LaunchAd();

    /// Without an ad it closes.
    void show(const std::optional<KLAdsManager::BootAd>& bootAd);

    /// A tap on the ad, which then closes.
    std::function<void(const QString& link)> onOpen;
    /// It has faded out, and disposes of itself.
    std::function<void()> onFinished;

    bool keyPressed(const QKeyEvent& key) override;

private:
    void close();

    BootAdView* ad_;
};
