/*
 * Keeps the page within the count and draws one dot per page. Taps and keys go through `turnTo`,
 * which calls `onChanged` only if the page really changed; `setCurrentPage` and `setNumberOfPages`
 * change it silently.
 */
#include "ui/controls/PageControl.h"

#include <QPainter>

namespace {
constexpr double kDotRadius = 3;
constexpr double kPitch = 13;
} // namespace

PageControl::PageControl(QColor current, QColor others) : current_(current), others_(others)
{
    setDrawsContent(true);
    setAccessibleRole(QAccessible::PageTabList);
    setAccessibleName("页码");
    setNumberOfPages(0);
}

void PageControl::setNumberOfPages(int count)
{
    count_ = count;
    userInteractionEnabled = count > 1;
    setCurrentPage(page_);
}

void PageControl::setCurrentPage(int page)
{
    // Without pages the upper limit would be -1, below the lower one, which `std::clamp` does not
    // allow.
    page_ = std::clamp(page, 0, std::max(0, count_ - 1));
    setNeedsDisplay();
}

QSizeF PageControl::sizeThatFits(QSizeF) const
{
    return {count_ * kPitch, 20};
}

void PageControl::touchEnded(const Touch& touch)
{
    // Read before the cancel clears it. The base version is not called, as it would run `activate`
    // and ignore which half was tapped.
    const bool inside = isHighlighted();
    touchCancelled(touch);
    if (inside)
        turnTo(page_ + (touch.in(this).x() < width() / 2 ? -1 : 1));
}

void PageControl::activate()
{
    // Keys have no side, so they go forward and wrap: after the last of 3 pages, (2 + 1) % 3 is 0.
    turnTo((page_ + 1) % std::max(1, count_));
}

void PageControl::turnTo(int page)
{
    const int former = page_;
    setCurrentPage(page);
    if (page_ != former && onChanged)
        onChanged(page_);
}

QString PageControl::accessibleValue() const
{
    return QString("%1 / %2").arg(page_ + 1).arg(count_);
}

void PageControl::draw(QPainter& painter)
{
    painter.setPen(Qt::NoPen);
    for (int page = 0; count_ > 1 && page < count_; ++page) {
        painter.setBrush(page == page_ ? current_ : others_);
        // Centres the row: 3 pages lie at -13, 0 and 13 from the middle, 2 pages at -6.5 and 6.5.
        painter.drawEllipse(bounds().center() + QPointF((page - (count_ - 1) / 2.0) * kPitch, 0), kDotRadius,
                            kDotRadius);
    }
}
