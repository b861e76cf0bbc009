/*
 * Switches between a turning ring, a failure sign and nothing, with both signs centred on the same
 * point. Starting or stopping also clears an earlier failure, so a retry never shows the two
 * together.
 */
#include "kit/widgets/KLImageLoadingView.h"

#include "ui/controls/ImageView.h"
#include "ui/controls/Spinner.h"

namespace {

constexpr double kFailureSign = 36;

} // namespace

KLImageLoadingView::KLImageLoadingView()
    : ring_(add<Spinner>(Color::accent, Color::off)),
      failed_(add<ImageView>(Picture::icon("photo", kFailureSign, Color::off)))
{
    // Touches are left to whatever lies around or behind this view.
    userInteractionEnabled = false;
    failed_->setAccessibleName("图片加载失败");
    failed_->setHidden(true);
}

void KLImageLoadingView::startAnimate()
{
    failed_->setHidden(true);
    ring_->start();
}

void KLImageLoadingView::stopAnimate()
{
    failed_->setHidden(true);
    ring_->stop();
}

void KLImageLoadingView::loadingFail()
{
    ring_->stop();
    failed_->setHidden(false);
}

void KLImageLoadingView::layoutSubviews()
{
    ring_->setCenter(bounds().center());
    failed_->setCenter(bounds().center());
}
