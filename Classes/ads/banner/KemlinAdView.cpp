/*
 * Takes the next ad from the manager, has its picture decoded, and records the ad and its link
 * before the delegate hears of the change, so that currentAd is right by then.
 */
#include "ads/banner/KemlinAdView.h"

#include "ads/AdParts.h"
#include "ads/client/AdPictures.h"
#include "ads/client/KLAdsManager.h"
#include "kit/Routes.h"
#include "kit/widgets/KLImageView.h"

KemlinAdView::KemlinAdView(KemlinAdViewDelegate& delegate) : delegate_(delegate), imageView_(add<KLImageView>())
{
    resize({Metric::screenWidth, kHeight});
    setBackgroundColor(Color::black);
    imageView_->fillSuperview();
    imageView_->setAccessibleName("横幅广告");
    imageView_->onInvokeImageLink = [this](const QString& link) { invokeImageLink(link); };

    View* mark = AdParts::makeMark();
    addSubview(mark);
    mark->setOrigin({width() - mark->width() - 3, kHeight - mark->height() - 3});
}

void KemlinAdView::loadAD()
{
    // A picture still on its way for an earlier call is dropped here, so that it cannot replace a
    // newer banner.
    loading_.renewLifetime();
    const auto ad = KLAdsManager::sharedInstance().getBannerAd();
    if (!ad || !ad->imageDownloaded())
        return delegate_.loadAdsFaild(*this);
    // The same file needs no second decoding, but the link and the ad still change, as two ads may
    // share a picture.
    if (ad->imagePath() == currentAd_.imagePath())
        return show(*ad);
    AdPictures::load(loading_, *ad, Owner(this).guard([this, ad](const QImage& picture) {
        if (picture.isNull())
            return delegate_.loadAdsFaild(*this);
        imageView_->setImage(picture, isShowing());
        show(*ad);
        delegate_.loadAdsSucess(*this);
    }));
}

void KemlinAdView::show(const KLAd& ad)
{
    currentAd_ = ad;
    imageView_->setImageLink(ad.clickUrl);
    delegate_.klAdViewDidChangeAd();
}

void KemlinAdView::invokeImageLink(const QString& link)
{
    delegate_.klAdViewDidClicked();
    if (!delegate_.klAdViewAskForOpeningURL(link))
        openOutsideLink(link);
}
