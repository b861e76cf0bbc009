#pragma once

#include "ads/client/KLAd.h"
#include "ui/view/View.h"

/// A boot ad's picture over the app's name, as large as the window. The picture joins as soon as it is decoded.
class BootAdView : public View {
public:
    BootAdView();

    void load(const KLAd& ad);

    /// Null when the picture cannot be read.
    std::function<void(const QImage& picture)> onLoaded;
    /// A tap on the picture of an ad that has a link.
    std::function<void(const QString& link)> onOpen;

    bool touchBegan(const Touch&) override { return true; }
    bool wheel(const Wheel&) override { return true; }

private:
    void addAppName();
    void addPicture(const QImage& picture, const QString& link);
};
