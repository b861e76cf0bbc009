/*
 * Draws a two-state switch and slides its knob from one end to the other. on_ takes the new state
 * at once, while knob_ follows it from 0 to 1 or back; draw() uses knob_, whereas isOn() and the
 * accessible state use on_. activate() goes through setOn() and then reports, which setOn() itself
 * does not.
 */
#include "ui/controls/Switch.h"

#include "ui/view/Animation.h"

#include <QPainter>

Switch::Switch(bool on) : on_(on), knob_(on)
{
    setDrawsContent(true);
    setAccessibleRole(QAccessible::CheckBox);
    resize({42, 25});
}

void Switch::setOn(bool on, bool animated)
{
    if (std::exchange(on_, on) == on)
        return;
    sliding_.renewLifetime();
    // A slide starts from where the knob is now: turned back at 0.6, it runs from 0.6 to 0 without
    // a jump.
    const auto slide = [this, from = knob_](double progress) {
        knob_ = std::lerp(from, double(on_), progress);
        setNeedsDisplay();
    };
    if (animated)
        Animation::tween(sliding_, Motion::flip, slide);
    else
        slide(1);
}

void Switch::setTint(const Tint& tint)
{
    tint_ = tint;
    setNeedsDisplay();
}

void Switch::activate()
{
    if (!isEnabled())
        return;
    setOn(!on_, true);
    // Calls a copy, so the callback may replace onChanged while it runs.
    if (const auto changed = onChanged)
        changed(on_);
}

QAccessible::State Switch::accessibleState() const
{
    QAccessible::State state = Control::accessibleState();
    state.checkable = true;
    state.checked = on_;
    return state;
}

void Switch::draw(QPainter& painter)
{
    const double radius = height() / 2;
    painter.setOpacity(isEnabled() ? 1 : 0.5);
    painter.setPen(Qt::NoPen);
    painter.setBrush(Color::mixed(tint_.track, tint_.filled, knob_));
    painter.drawRoundedRect(bounds(), radius, radius);
    painter.setBrush(tint_.thumb);
    // At 42 × 25 the radius is 12.5, so the centre moves by 17, from 12.5 to 29.5, with a margin
    // of 2 around the knob.
    painter.drawEllipse(QPointF(radius + knob_ * (width() - height()), radius), radius - 2, radius - 2);
}
