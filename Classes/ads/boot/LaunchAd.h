#pragma once

#include "ads/client/KLAdsManager.h"
#include "ui/view/View.h"

/// The boot ad that covers the window at launch, while the app beneath it is ready all the same. It goes after its
/// time, or at any key: Escape only closes it, and what is typed goes on to the screen.
class LaunchAd : public View {
public:
    explicit LaunchAd(const KLAdsManager::BootAd& bootAd);

    /// A tap on the ad, which then closes.
    std::function<void(const QString& link)> onOpen;
    /// It has faded out, and disposes of itself.
    std::function<void()> onFinished;

    bool keyPressed(const QKeyEvent& key) override;

private:
    void close();
};
