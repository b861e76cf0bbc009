/*
 * Turns touches and keys into one action and keeps the three flags that a control's look depends
 * on. A touch that begins or moves sets the highlight, and the touch's end reads that highlight to
 * decide whether `activate` runs; a cancelled touch only clears it. The setters call
 * `stateChanged` only when a value really differs, which redraws first and then tells
 * `onStateChanged`.
 */
#include "ui/controls/Control.h"

#include <QCursor>

Control::Control()
{
    setAccessibleRole(QAccessible::Button);
    setActiveFocusOnTab(true);
    setCursor(Qt::PointingHandCursor);
}

void Control::setEnabled(bool enabled)
{
    if (std::exchange(enabled_, enabled) == enabled)
        return;
    // Written directly rather than through `setHighlighted`, so that the single `stateChanged`
    // below covers both flags.
    highlighted_ = false;
    setCursor(enabled ? Qt::PointingHandCursor : Qt::ArrowCursor);
    stateChanged();
}

void Control::setSelected(bool selected)
{
    if (std::exchange(selected_, selected) != selected)
        stateChanged();
}

void Control::setHighlighted(bool highlighted)
{
    if (std::exchange(highlighted_, highlighted) != highlighted)
        stateChanged();
}

void Control::stateChanged()
{
    setNeedsDisplay();
    if (onStateChanged)
        onStateChanged();
}

void Control::activate()
{
    // A copy runs, because the action may replace itself or delete the control.
    if (const auto action = onTap; action && enabled_)
        action();
}

bool Control::pointInside(QPointF point) const
{
    // Half of what is missing goes to each side: a control 28 high gets (44 - 28) / 2 = 8 more
    // above and below, a larger one nothing. An empty control is never hit.
    const double dx = std::max(0.0, (Metric::touchTarget - width()) / 2);
    const double dy = std::max(0.0, (Metric::touchTarget - height()) / 2);
    return !size().isEmpty() && bounds().adjusted(-dx, -dy, dx, dy).contains(point);
}

View* Control::hitTest(QPointF point)
{
    // Labels and pictures inside are only the control's look.
    View* hit = View::hitTest(point);
    return hit && !hit->takesTaps() ? this : hit;
}

bool Control::touchBegan(const Touch&)
{
    if (enabled_) {
        setHighlighted(true);
        if (const auto action = onTouchDown)
            action();
    }
    return true;
}

void Control::touchMoved(const Touch& touch)
{
    setHighlighted(enabled_ && pointInside(touch.in(this)));
}

void Control::touchEnded(const Touch&)
{
    // Read before it is cleared, and cleared before the action, because the control may be gone
    // once `activate` returns.
    const bool inside = highlighted_;
    setHighlighted(false);
    if (inside)
        activate();
}

void Control::touchCancelled(const Touch&)
{
    setHighlighted(false);
}

QAccessible::State Control::accessibleState() const
{
    QAccessible::State state;
    state.disabled = !enabled_;
    state.selected = selected_;
    return state;
}

void Control::keyPressEvent(QKeyEvent* event)
{
    const int key = event->key();
    // A key that is not accepted goes on to the parent item, so a disabled control does not
    // swallow it.
    event->setAccepted(enabled_ && (key == Qt::Key_Space || key == Qt::Key_Return || key == Qt::Key_Enter));
    if (event->isAccepted())
        activate();
}

void Control::focusInEvent(QFocusEvent* event)
{
    View::focusInEvent(event);
    if (!focusRing_) {
        focusRing_ = add();
        focusRing_->fillSuperview();
        focusRing_->setBackdrop({.radius = Metric::buttonRadius, .border = Color::softBlue, .borderWidth = 2});
    }
    focusRing_->setHidden(false);
}

void Control::focusOutEvent(QFocusEvent* event)
{
    View::focusOutEvent(event);
    if (focusRing_)
        focusRing_->setHidden(true);
}
