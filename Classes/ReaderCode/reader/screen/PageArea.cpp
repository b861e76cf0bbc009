/*
 * Turns keys and wheel movement into calls of onTurn, which must be set before input arrives.
 * Wheel events are summed until they amount to a page, and a pause starts the sum afresh.
 */
#include "reader/screen/PageArea.h"

#include <QKeyEvent>

namespace {

/// A little less than a notch.
constexpr double kWayOfATurn = 40;
constexpr quint64 kPauseBetweenStrokesMs = 150;

} // namespace

bool PageArea::keyPressed(const QKeyEvent& key)
{
    switch (key.key()) {
    case Qt::Key_Left:
    case Qt::Key_Up:
    case Qt::Key_PageUp: onTurn(-1); return true;
    case Qt::Key_Right:
    case Qt::Key_Down:
    case Qt::Key_PageDown: onTurn(1); return true;
    case Qt::Key_Space: onTurn(key.modifiers().testFlag(Qt::ShiftModifier) ? -1 : 1); return true;
    default: return false;
    }
}

bool PageArea::wheel(const Wheel& wheel)
{
    const quint64 now = wheel.event->timestamp();
    if (now - std::exchange(lastWheelTime_, now) > kPauseBetweenStrokesMs) {
        wheelWay_ = 0;
        strokeHasTurned_ = false;
    }
    const QPointF way = wheel.distance;
    wheelWay_ += std::abs(way.x()) > std::abs(way.y()) ? way.x() : way.y();
    // Touchpad steps of 15, 15 and 15 make 45 and turn one page; the rest of that stroke is
    // ignored. A notched wheel never sets the flag, so each further 40 turns again. Any excess is
    // dropped, not carried over.
    if (std::abs(wheelWay_) >= kWayOfATurn && !strokeHasTurned_) {
        strokeHasTurned_ = wheel.precise;
        onTurn(std::exchange(wheelWay_, 0) > 0 ? 1 : -1);
    }
    return true;
}
