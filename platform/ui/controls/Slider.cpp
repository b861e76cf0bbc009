/*
 * Maps a value from 0 to 1 onto the width less one thumb, so that the thumb stays within the view
 * at both ends. Drags and arrow keys go through `slideTo`, which reports changes with `onChanged`,
 * while `setValue` is silent. `onReleased` follows the end of a drag, even a cancelled one, and
 * each accepted key press.
 */
#include "ui/controls/Slider.h"

#include <QPainter>

namespace {
constexpr double kThumbSize = 20;
constexpr double kTrackThickness = 3;
constexpr double kKeyStep = 0.05;
} // namespace

Slider::Slider() : thumb_(add())
{
    setDrawsContent(true);
    setAccessibleRole(QAccessible::Slider);
    resize({120, kThumbSize});
    thumb_->setBackdrop({.fill = tint_.thumb, .radius = kThumbSize / 2, .shadow = Shadows::roundButton});

    // The list around a slider must not take its drag.
    auto* drag = addGesture<PanGesture>(PanGesture::Axis::Any, [this](const PanGesture& pan, Gesture::Phase phase) {
        const double touched = valueAt(pan.touch());
        if (phase == Gesture::Phase::Began) {
            // At a width of 120 the thumb travels 100: with the value 0.5, a touch at 0.58 is 8
            // points from its middle and so on the thumb. The grip of -0.08 then keeps that
            // distance and the thumb does not jump; a touch beside it brings the middle to the
            // finger.
            const bool isOnThumb = std::abs(value_ - touched) * (width() - kThumbSize) <= kThumbSize / 2;
            grip_ = isOnThumb ? value_ - touched : 0;
        }
        slideTo(touched + grip_);
        if ((phase == Gesture::Phase::Ended || phase == Gesture::Phase::Cancelled) && onReleased)
            onReleased(value_);
    });
    drag->beginsAtOnce = [] { return true; };
    drag->shouldReceive = [this](const Touch&) { return isEnabled(); };
}

void Slider::setValue(double value)
{
    value_ = std::clamp(value, 0.0, 1.0);
    setNeedsLayout();
    setNeedsDisplay();
}

void Slider::setTint(const Tint& tint)
{
    tint_ = tint;
    thumb_->setBackgroundColor(tint.thumb);
    setNeedsDisplay();
}

void Slider::slideTo(double value)
{
    const double former = value_;
    setValue(value);
    // `qFuzzyCompare` does not work near 0, hence the 1 on both sides. A drag beyond an end
    // changes nothing and reports nothing.
    if (!qFuzzyCompare(1 + value_, 1 + former) && onChanged)
        onChanged(value_);
}

double Slider::valueAt(const Touch& touch) const
{
    // Reckons with the thumb's middle: at a width of 120, x = 10 is 0 and x = 110 is 1. The result
    // may lie outside that range until `setValue` limits it, and the `max` avoids a division by
    // zero in a view no wider than the thumb.
    return (touch.in(this).x() - kThumbSize / 2) / std::max(1.0, width() - kThumbSize);
}

void Slider::keyPressEvent(QKeyEvent* event)
{
    event->setAccepted(isEnabled() && (event->key() == Qt::Key_Left || event->key() == Qt::Key_Right));
    if (!event->isAccepted())
        return;
    slideTo(value_ + (event->key() == Qt::Key_Left ? -kKeyStep : kKeyStep));
    if (onReleased)
        onReleased(value_);
}

QString Slider::accessibleValue() const
{
    return QString::number(qRound(value_ * 100)) + '%';
}

void Slider::layoutSubviews()
{
    thumb_->setFrame(value_ * (width() - kThumbSize), (height() - kThumbSize) / 2, kThumbSize, kThumbSize);
}

void Slider::draw(QPainter& painter)
{
    QRectF track(0, (height() - kTrackThickness) / 2, width(), kTrackThickness);
    Backdrop{.fill = tint_.track, .radius = kTrackThickness}.draw(painter, track);
    // Ends beneath the thumb's middle, where the thumb hides the rounded end.
    track.setWidth(value_ * (width() - kThumbSize) + kThumbSize / 2);
    Backdrop{.fill = isEnabled() ? tint_.filled : Color::off, .radius = kTrackThickness}.draw(painter, track);
}
