/*
 * Builds a fixed 66 by 66 picture with rounded corners and a badge, and shows a default cover
 * through the same picture view that takes the address.
 */
#include "store/accounts/AccountCover.h"

#include "ui/controls/RemoteImageView.h"

namespace {
constexpr QSizeF kSize{66, 66};
constexpr double kBadgeOverlap = 13;
} // namespace

AccountCover::AccountCover() : picture_(add<RemoteImageView>(kSize))
{
    resize(kSize);
    picture_->fillSuperview();
    picture_->setCornerRadius(10);
    // The badge's origin is 66 - 13 = 53 both ways.
    add<ImageView>(Picture::named("VerifiedImage"))->setOrigin({width() - kBadgeOverlap, height() - kBadgeOverlap});
}

void AccountCover::setImageUrl(const QString& url)
{
    picture_->setImageUrl(url, Picture::named("default_cover.jpeg"));
}
