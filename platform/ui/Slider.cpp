#include "ui/Slider.h"

#include <QPainter>

namespace {
constexpr double thumbSize = 20;
constexpr double trackThickness = 3;
constexpr double keyStep = 0.05;
} // namespace

Slider::Slider() : thumb_(add())
{
    setDrawsContent(true);
    setAccessibleRole(QAccessible::Slider);
    resize({120, thumbSize});
    thumb_->setBackdrop({.fill = Color::white, .radius = thumbSize / 2, .shadow = Shadows::roundButton});

    // The list around a slider must not take its drag.
    auto* drag = addGesture<PanGesture>(PanGesture::Axis::Any, [this](const PanGesture& pan, Gesture::Phase phase) {
        slideTo(valueAt(pan.touch()));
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

void Slider::slideTo(double value)
{
    const double former = value_;
    setValue(value);
    if (value_ != former && onChanged)
        onChanged(value_);
}

double Slider::valueAt(const Touch& touch) const
{
    return (touch.in(this).x() - thumbSize / 2) / std::max(1.0, width() - thumbSize);
}

void Slider::keyPressEvent(QKeyEvent* event)
{
    event->setAccepted(isEnabled() && (event->key() == Qt::Key_Left || event->key() == Qt::Key_Right));
    if (!event->isAccepted())
        return;
    slideTo(value_ + (event->key() == Qt::Key_Left ? -keyStep : keyStep));
    if (onReleased)
        onReleased(value_);
}

QString Slider::accessibleValue() const
{
    return QString::number(qRound(value_ * 100)) + '%';
}

void Slider::layoutSubviews()
{
    thumb_->setFrame(value_ * (width() - thumbSize), (height() - thumbSize) / 2, thumbSize, thumbSize);
}

void Slider::draw(QPainter& painter)
{
    QRectF track(0, (height() - trackThickness) / 2, width(), trackThickness);
    Backdrop{.fill = Color::track, .radius = trackThickness}.draw(painter, track);
    track.setWidth(value_ * (width() - thumbSize) + thumbSize / 2);
    Backdrop{.fill = isEnabled() ? Color::accent : Color::off, .radius = trackThickness}.draw(painter, track);
}
