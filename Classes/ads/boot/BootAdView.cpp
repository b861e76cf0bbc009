/*
 * Lays the app's icon and name out at the bottom at once, and puts the ad's picture and its mark
 * on top when decoding is done.
 */
#include "ads/boot/BootAdView.h"

#include "ads/AdParts.h"
#include "ads/client/AdPictures.h"
#include "kit/widgets/KLImageView.h"
#include "ui/controls/Label.h"

BootAdView::BootAdView()
{
    resize({Metric::screenWidth, Metric::screenHeight});
    setBackgroundColor(Color::card);
    setClipsToBounds(true);
    addAppName();
}

void BootAdView::load(const KLAd& ad)
{
    AdPictures::load(this, ad, [this, link = ad.clickUrl](const QImage& picture) {
        // A failure is passed on too; onLoaded must be set by the time decoding ends.
        if (!picture.isNull())
            addPicture(picture, link);
        onLoaded(picture);
    });
}

// In the strip that the ads leave free at the bottom.
void BootAdView::addAppName()
{
    constexpr double kIcon = 36;
    constexpr double kGap = 10;
    const double middle = height() - 48;
    auto* icon = add<ImageView>(Picture::named("Icon"), ImageView::Mode::AspectFit);
    auto* name = add<Label>("Kemlin 词典", Type::title, Color::ink);
    name->sizeToFit();
    // Centres icon, gap and name as one group: with a name 94 wide they take 140, so in a width of
    // 320 the icon starts at 90.
    icon->setFrame(std::round((width() - kIcon - kGap - name->width()) / 2), middle - kIcon / 2, kIcon, kIcon);
    name->setOrigin({icon->frame().right() + kGap, middle - name->height() / 2});
}

void BootAdView::addPicture(const QImage& picture, const QString& link)
{
    auto* view = add<KLImageView>();
    const QSizeF size = picture.deviceIndependentSize();
    // Wide pictures shrink to fit and small ones keep their size: 640 in a width of 320 is halved,
    // 200 stays.
    view->resize(size * std::min(1.0, width() / size.width()));
    view->setImage(picture, false);
    view->setImageLink(link);
    view->setAccessibleName("开屏广告");
    view->onInvokeImageLink = [this](const QString& tapped) { onOpen(tapped); };

    View* mark = AdParts::makeMark();
    addSubview(mark);
    mark->setOrigin({Metric::margin, Metric::statusBar + 14});
}
