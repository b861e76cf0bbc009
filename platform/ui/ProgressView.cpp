#include "ui/ProgressView.h"

namespace {
constexpr double thickness = 3;
} // namespace

ProgressView::ProgressView() : filled_(add())
{
    setAccessibleRole(QAccessible::ProgressBar);
    setBackdrop({.fill = Color::track, .radius = thickness / 2});
    filled_->setBackdrop({.fill = Color::accent, .radius = thickness / 2});
    resize({120, thickness});
}

void ProgressView::setProgress(double progress)
{
    progress_ = std::isfinite(progress) ? std::clamp(progress, 0.0, 1.0) : 0;
    setNeedsLayout();
}

QString ProgressView::accessibleValue() const
{
    return QString::number(qRound(progress_ * 100)) + '%';
}

void ProgressView::layoutSubviews()
{
    filled_->setFrame(0, 0, width() * progress_, height());
}
