#include "ui/view/Gesture.h"

#include "ui/screens/private/TouchRouter.h"

#include <QWheelEvent>

#include <cmath>

namespace {

/// How far a touch may wander and still be a tap.
constexpr double kSlop = 8;
constexpr double kSwipeLength = 40;
/// Only the end of a drag tells its speed.
constexpr qint64 kVelocityWindowMs = 100;

} // namespace

Gesture::~Gesture() = default;

bool Gesture::recognise()
{
    if (!router_ || (shouldBegin && !shouldBegin())) {
        giveUp();
        return false;
    }
    recognised_ = true;
    if (exclusive && router_)
        router_->claim(*this);
    return true;
}

void Gesture::giveUp()
{
    if (router_)
        router_->drop(*this);
}

bool Gesture::leftItsPlace() const
{
    return QLineF(touch_.start, touch_.position).length() > kSlop;
}

bool TapGesture::touchBegan()
{
    for (const View* inner = touch().view; inner && inner != view(); inner = inner->superview()) {
        if (inner->takesTaps())
            return false;
    }
    return touch().tapCount % taps_ == 0;
}

void TapGesture::touchMoved()
{
    if (leftItsPlace() || touch().second)
        giveUp();
}

void TapGesture::touchEnded()
{
    if (!leftItsPlace() && recognise())
        onTap_();
}

LongPressGesture::LongPressGesture(std::function<void()> onPress)
    : LongPressGesture([onPress = std::move(onPress)](const LongPressGesture&, Phase phase) {
          if (phase == Phase::Began)
              onPress();
      })
{
}

bool LongPressGesture::touchBegan()
{
    timer_.start(duration, [this] {
        if (recognise())
            onPress_(*this, Phase::Began);
    });
    return true;
}

void LongPressGesture::touchMoved()
{
    if (recognised()) {
        onPress_(*this, Phase::Changed);
    } else if (leftItsPlace()) {
        timer_.stop();
        giveUp();
    }
}

void LongPressGesture::finish(Phase phase)
{
    timer_.stop();
    if (recognised())
        onPress_(*this, phase);
}

bool PanGesture::touchBegan()
{
    samples_.clear();
    sample();
    origin_ = touch().position;
    step_ = {};
    if (beginsAtOnce && beginsAtOnce()) {
        if (recognise())
            onPan_(*this, Phase::Began);
        return true;
    }
    const View* touched = touch().view;
    return !(touch().isMouse && touched && touched->selectsTextAt(touch().in(touched)));
}

void PanGesture::touchMoved()
{
    step_ = touch().position - samples_.back().second;
    sample();
    if (recognised())
        return onPan_(*this, Phase::Changed);
    if (!leftItsPlace() || touch().second)
        return;

    const QPointF way = translation();
    const Axis taken = std::abs(way.x()) > std::abs(way.y()) ? Axis::Horizontal : Axis::Vertical;
    if (axis != Axis::Any && axis != taken)
        return giveUp();
    if (!recognise())
        return;
    // What is dragged starts from rest instead of jumping by the slop.
    origin_ += way * (kSlop / std::hypot(way.x(), way.y()));
    step_ = {};
    onPan_(*this, Phase::Began);
    step_ = translation();
    if (recognised())
        onPan_(*this, Phase::Changed);
}

void PanGesture::touchEnded()
{
    step_ = {};
    sample();
    if (recognised())
        onPan_(*this, Phase::Ended);
}

void PanGesture::touchCancelled()
{
    step_ = {};
    if (recognised())
        onPan_(*this, Phase::Cancelled);
}

void PanGesture::sample()
{
    samples_.emplace_back(touch().time, touch().position);
    while (touch().time - samples_.front().first > kVelocityWindowMs)
        samples_.pop_front();
}

QPointF PanGesture::velocity() const
{
    if (samples_.empty())
        return {};
    const qint64 elapsed = samples_.back().first - samples_.front().first;
    return elapsed > 0 ? (samples_.back().second - samples_.front().second) * 1000.0 / elapsed : QPointF();
}

void SwipeGesture::touchMoved()
{
    const QPointF way = touch().position - touch().start;
    if (recognised() || std::hypot(way.x(), way.y()) < kSwipeLength)
        return;
    const Direction taken = std::abs(way.x()) > std::abs(way.y()) ? (way.x() < 0 ? Direction::Left : Direction::Right)
                                                                  : (way.y() < 0 ? Direction::Up : Direction::Down);
    if (taken != direction_)
        giveUp();
    else if (recognise())
        onSwipe_();
}

bool PinchGesture::touchBegan()
{
    span_ = 0;
    return !touch().isMouse;
}

void PinchGesture::touchMoved()
{
    if (!touch().second) {
        span_ = 0;
        return;
    }
    const QLineF between(touch().position, *touch().second);
    const double former = std::exchange(span_, between.length());
    if (former > 0 && span_ > 0 && (recognised() || recognise()))
        onPinch_(span_ / former, view()->mapFromScene(between.center()));
}

bool PinchGesture::wheel(const Wheel& wheel)
{
    if (!wheel.event->modifiers().testFlag(Qt::ControlModifier))
        return false;
    onPinch_(std::exp(-wheel.distance.y() / 300), view()->mapFromScene(wheel.position));
    return true;
}
