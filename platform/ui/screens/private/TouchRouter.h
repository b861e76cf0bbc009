#pragma once

#include "ui/view/View.h"

#include <QPointer>

class QPointerEvent;

/// Takes the window's pointer events to the gestures and the view that they concern. One touch at a time.
class TouchRouter {
public:
    explicit TouchRouter(View& root) : root_(root) {}
    ~TouchRouter();

    /// False for what is not a touch, such as a mouse that only hovers.
    bool route(QPointerEvent* event);
    void cancel();

private:
    friend class Gesture;
    struct Watcher {
        std::shared_ptr<Gesture> gesture;
        QPointer<View> view;
    };

    void routeMouse(QMouseEvent* event);
    void routeFingers(QTouchEvent* event);
    void routeSecondaryClick(QPointF position);
    void routeWheel(QWheelEvent* event);
    void begin(QPointF position, const QPointerEvent& event);
    void move(QPointF position, const QPointerEvent& event);
    void end(QPointF position, const QPointerEvent& event);
    void update(QPointF position, const QPointerEvent& event);
    void tellGestures(const std::function<void(Gesture&)>& tell);
    void claim(Gesture& winner);
    void drop(Gesture& gesture);
    void cancelTarget();
    void reset();

    View& root_;
    Touch touch_;
    bool down_ = false;
    bool claimed_ = false;
    int fingerId_ = 0;
    QPointer<View> touched_;
    QPointer<View> target_;
    std::vector<Watcher> watchers_;
};
