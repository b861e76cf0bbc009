/*
 * Keeps a progress from 0 to 1 and, at the next layout, gives the inner bar that share of the
 * width.
 */
#include "ui/controls/ProgressView.h"

namespace {
constexpr double kThickness = 3;
} // namespace

ProgressView::ProgressView() : filled_(add())
{
    setAccessibleRole(QAccessible::ProgressBar);
    setBackdrop({.fill = Color::track, .radius = kThickness / 2});
    filled_->setBackdrop({.fill = Color::accent, .radius = kThickness / 2});
    resize({120, kThickness});
}

void ProgressView::setProgress(double progress)
{
    // NaN would pass through `std::clamp` unchanged and spoil the frame, so it counts as 0, as do
    // both infinities.
    progress_ = std::isfinite(progress) ? std::clamp(progress, 0.0, 1.0) : 0;
    setNeedsLayout();
}

void ProgressView::setTint(const Tint& tint)
{
    setBackgroundColor(tint.track);
    filled_->setBackgroundColor(tint.filled);
}

QString ProgressView::accessibleValue() const
{
    return QString::number(qRound(progress_ * 100)) + '%';
}

void ProgressView::layoutSubviews()
{
    filled_->setFrame(0, 0, width() * progress_, height());
}
