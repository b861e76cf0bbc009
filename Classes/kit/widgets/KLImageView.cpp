/*
 * Shows a picture, at once or with a cross-fade, and reports taps on it together with its link.
 */
#include "kit/widgets/KLImageView.h"

KLImageView::KLImageView() : ImageView({}, Mode::AspectFill)
{
    auto* tap = addGesture<TapGesture>([this] {
        if (onInvokeImageLink)
            onInvokeImageLink(link_);
    });
    // Without a link the gesture refuses the touch, so onInvokeImageLink is not called with an
    // empty string.
    tap->shouldReceive = [this](const Touch&) { return !link_.isEmpty(); };
}

void KLImageView::setImage(const Picture& picture, bool animated)
{
    if (animated)
        crossFadeTo(picture, std::chrono::milliseconds(500));
    else
        setPicture(picture);
}

void KLImageView::setImageLink(const QString& link)
{
    link_ = link;
    userInteractionEnabled = !link.isEmpty();
    setAccessibleRole(link.isEmpty() ? QAccessible::Graphic : QAccessible::Link);
}
