#include "ui/screens/private/TouchRouter.h"

#include <QGuiApplication>
#include <QStyleHints>

namespace {

constexpr double kDoubleTapReach = 12;
constexpr double kPointsPerWheelDegree = 0.5;

} // namespace

TouchRouter::~TouchRouter()
{
    reset();
}

bool TouchRouter::route(QPointerEvent* event)
{
    switch (event->type()) {
    case QEvent::MouseMove:
        if (!down_)
            return false;
        [[fallthrough]];
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonRelease:
    case QEvent::MouseButtonDblClick: routeMouse(static_cast<QMouseEvent*>(event)); break;
    case QEvent::TouchBegin:
    case QEvent::TouchUpdate:
    case QEvent::TouchEnd: routeFingers(static_cast<QTouchEvent*>(event)); break;
    case QEvent::TouchCancel: cancel(); break;
    case QEvent::Wheel: routeWheel(static_cast<QWheelEvent*>(event)); break;
    default: return false;
    }
    event->accept();
    return true;
}

void TouchRouter::routeMouse(QMouseEvent* event)
{
    const bool left = event->button() == Qt::LeftButton;
    if (event->type() == QEvent::MouseButtonPress && left)
        begin(event->scenePosition(), *event);
    else if (event->type() == QEvent::MouseMove && touch_.isMouse && !event->buttons().testFlag(Qt::LeftButton))
        cancel(); // The release went elsewhere, as when the window is minimised under the hand.
    else if (event->type() == QEvent::MouseMove && touch_.isMouse)
        move(event->scenePosition(), *event);
    else if (event->type() == QEvent::MouseButtonRelease && left && down_)
        end(event->scenePosition(), *event);
    else if (event->type() == QEvent::MouseButtonPress && event->button() == Qt::RightButton && !down_)
        routeSecondaryClick(event->scenePosition());
}

void TouchRouter::routeSecondaryClick(QPointF position)
{
    View* view = root_.hitTest(position);
    while (view && !view->secondaryClick(position))
        view = view->superview();
}

void TouchRouter::routeFingers(QTouchEvent* event)
{
    const auto placeOf = [this](const QEventPoint& point) { return root_.mapFromGlobal(point.globalPosition()); };
    if (event->type() == QEvent::TouchBegin) {
        fingerId_ = event->points().constFirst().id();
        return begin(placeOf(event->points().constFirst()), *event);
    }
    const QEventPoint* first = event->pointById(fingerId_);
    if (!down_ || !first)
        return;
    touch_.second.reset();
    for (const QEventPoint& point : event->points()) {
        if (point.id() != fingerId_ && point.state() != QEventPoint::Released)
            touch_.second = placeOf(point);
    }
    if (first->state() == QEventPoint::Released)
        end(placeOf(*first), *event);
    else
        move(placeOf(*first), *event);
}

void TouchRouter::routeWheel(QWheelEvent* event)
{
    const bool precise = !event->pixelDelta().isNull();
    const QPointF distance =
        precise ? QPointF(event->pixelDelta()) : QPointF(event->angleDelta()) * kPointsPerWheelDegree;
    const Wheel wheel{event->position(), -distance, precise, event};
    for (View* view = root_.hitTest(wheel.position); view; view = view->superview()) {
        for (const auto& gesture : view->gestures_) {
            if (gesture->enabled && gesture->wheel(wheel))
                return;
        }
        if (view->wheel(wheel))
            return;
    }
}

void TouchRouter::update(QPointF position, const QPointerEvent& event)
{
    touch_.position = position;
    touch_.time = static_cast<qint64>(event.timestamp());
    touch_.modifiers = event.modifiers();
    touch_.view = touched_;
}

void TouchRouter::begin(QPointF position, const QPointerEvent& event)
{
    cancel();
    root_.layoutIfNeeded();
    View* hit = root_.hitTest(position);
    const bool repeats = hit && hit == touched_ && QLineF(position, touch_.start).length() < kDoubleTapReach &&
                         static_cast<qint64>(event.timestamp()) - touch_.time <
                             QGuiApplication::styleHints()->mouseDoubleClickInterval();
    touch_ = {.start = position, .tapCount = repeats ? touch_.tapCount + 1 : 1, .isMouse = event.isSinglePointEvent()};
    touched_ = hit;
    update(position, event);
    down_ = true;

    for (View* view = hit; view; view = view->superview()) {
        for (const auto& gesture : view->gestures_) {
            if (gesture->enabled && (!gesture->shouldReceive || gesture->shouldReceive(touch_))) {
                gesture->router_ = this;
                watchers_.push_back({gesture, view});
            }
        }
    }
    std::stable_partition(watchers_.begin(), watchers_.end(), [](const Watcher& w) { return w.gesture->precedes; });
    tellGestures([this](Gesture& gesture) {
        if (!gesture.touchBegan())
            drop(gesture);
    });

    for (QPointer view = touched_; view && down_ && !claimed_; view = view ? view->superview() : nullptr) {
        if (view->touchBegan(touch_)) {
            target_ = down_ ? view : nullptr;
            break;
        }
    }
}

void TouchRouter::move(QPointF position, const QPointerEvent& event)
{
    if (!down_)
        return;
    update(position, event);
    tellGestures([](Gesture& gesture) { gesture.touchMoved(); });
    if (target_)
        target_->touchMoved(touch_);
}

void TouchRouter::end(QPointF position, const QPointerEvent& event)
{
    update(position, event);
    down_ = false;
    tellGestures([this](Gesture& gesture) {
        gesture.touchEnded();
        drop(gesture);
    });
    const QPointer target = target_;
    reset();
    if (target && target->window())
        target->touchEnded(touch_);
    else if (target)
        target->touchCancelled(touch_);
}

void TouchRouter::cancel()
{
    if (!std::exchange(down_, false))
        return;
    tellGestures([](Gesture& gesture) { gesture.touchCancelled(); });
    cancelTarget();
    reset();
}

void TouchRouter::tellGestures(const std::function<void(Gesture&)>& tell)
{
    // A copy, because each may end the part that the others have in this touch.
    for (const Watcher& watcher : std::vector(watchers_)) {
        if (!watcher.view || !watcher.gesture->router_)
            continue;
        touch_.view = touched_;
        watcher.gesture->touch_ = touch_;
        tell(*watcher.gesture);
    }
}

void TouchRouter::claim(Gesture& winner)
{
    claimed_ = true;
    tellGestures([&](Gesture& other) {
        if (&other != &winner && other.exclusive) {
            other.touchCancelled();
            drop(other);
        }
    });
    cancelTarget();
}

void TouchRouter::drop(Gesture& gesture)
{
    gesture.router_ = nullptr;
    gesture.recognised_ = false;
}

void TouchRouter::cancelTarget()
{
    if (const QPointer target = std::exchange(target_, nullptr))
        target->touchCancelled(touch_);
}

void TouchRouter::reset()
{
    for (const Watcher& watcher : std::exchange(watchers_, {}))
        drop(*watcher.gesture);
    target_ = nullptr;
    claimed_ = false;
}
