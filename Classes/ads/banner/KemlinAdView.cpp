#include "ads/banner/KemlinAdView.h"

#include "ads/AdParts.h"
#include "ads/client/AdPictures.h"
#include "ads/client/KLAdsManager.h"
#include "kit/widgets/KLImageView.h"

KemlinAdView::KemlinAdView() : imageView_(add<KLImageView>())
{
    resize({Metric::screenWidth, kHeight});
    setBackgroundColor(Color::black);
    imageView_->fillSuperview();
    imageView_->setAccessibleName("横幅广告");
    imageView_->onInvokeImageLink = [this](const QString& link) { onClicked(link); };

    View* mark = AdParts::makeMark();
    addSubview(mark);
    mark->setOrigin({width() - mark->width() - 3, kHeight - mark->height() - 3});
}

void KemlinAdView::loadAD()
{
    loading_.renewLifetime();
    const auto ad = KLAdsManager::sharedInstance().getBannerAd();
    if (!ad || !ad->imageDownloaded())
        return onLoadAdsFaild();
    if (ad->imagePath() == currentAd_.imagePath())
        return show(*ad);
    AdPictures::load(loading_, *ad, Owner(this).guard([this, ad](const QImage& picture) {
        if (picture.isNull())
            return onLoadAdsFaild();
        imageView_->setImage(picture, isShowing());
        show(*ad);
        onLoadAdsSucess();
    }));
}

void KemlinAdView::show(const KLAd& ad)
{
    currentAd_ = ad;
    imageView_->setImageLink(ad.clickUrl);
}
