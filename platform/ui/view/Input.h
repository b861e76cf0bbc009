#pragma once

#include <QPointF>

#include <optional>

class QWheelEvent;
class View;

/// One step of a finger on the window, or of the mouse while its left button is down.
struct Touch {
    QPointF position; ///< in the window
    QPointF start;    ///< where it went down, in the window
    qint64 time = 0;  ///< milliseconds
    int tapCount = 1;
    bool isMouse = true;
    Qt::KeyboardModifiers modifiers;
    View* view = nullptr;          ///< the view under its start; null once that has gone
    std::optional<QPointF> second; ///< a second finger, in the window

    QPointF in(const View* view) const;
};

/// One step of the wheel or of a touchpad.
struct Wheel {
    QPointF position;     ///< in the window
    QPointF distance;     ///< how far to scroll, in points; positive is down and right
    bool precise = false; ///< from a touchpad: follow it as it is, where a notch of a wheel wants smoothing
    const QWheelEvent* event = nullptr;
};
