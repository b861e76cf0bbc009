#pragma once

#include "core/MainQueue.h"
#include "ui/view/Input.h"

#include <QMargins>

#include <deque>
#include <functional>

class TouchRouter;

/// Watches the touches on a view and on everything inside it, before they do. Made with `View::addGesture`.
///
/// Gestures are asked from the touched view outwards. The first that recognises a touch keeps it: the others give up
/// and the touched view is told that its touch was cancelled.
class Gesture {
public:
    enum class Phase { Began, Changed, Ended, Cancelled };

    virtual ~Gesture();

    bool enabled = true;
    /// False leaves the touch to the view and to other gestures as well.
    bool exclusive = true;
    /// Asked before the gestures of the views inside, as the swipe back from the edge is.
    bool precedes = false;
    /// Asked when a touch goes down; false ignores that touch.
    std::function<bool(const Touch&)> shouldReceive;
    /// Asked at the moment of recognition; false gives the touch up.
    std::function<bool()> shouldBegin;

    View* view() const { return view_; }
    const Touch& touch() const { return touch_; }
    /// The touch in the coordinates of the gesture's view.
    QPointF location() const { return touch_.in(view_); }

protected:
    /// False when the touch is of no interest.
    virtual bool touchBegan() { return true; }
    virtual void touchMoved() {}
    virtual void touchEnded() {}
    virtual void touchCancelled() {}
    virtual bool wheel(const Wheel&) { return false; }

    /// Claims the touch. False when `shouldBegin` refuses, and then no more of the touch is heard.
    bool recognise();
    void giveUp();
    bool recognised() const { return recognised_; }
    bool leftItsPlace() const;

private:
    friend class TouchRouter;
    friend class View;
    View* view_ = nullptr;
    TouchRouter* router_ = nullptr;
    Touch touch_;
    bool recognised_ = false;
};

/// A short touch that stays in its place. Taps on a control inside the view belong to that control.
class TapGesture : public Gesture {
public:
    explicit TapGesture(std::function<void()> onTap, int taps = 1) : onTap_(std::move(onTap)), taps_(taps) {}

private:
    bool touchBegan() override;
    void touchMoved() override;
    void touchEnded() override;

    std::function<void()> onTap_;
    int taps_;
};

/// A touch that rests for half a second, and may then move on.
class LongPressGesture : public Gesture {
public:
    explicit LongPressGesture(std::function<void(const LongPressGesture&, Phase)> onPress)
        : onPress_(std::move(onPress))
    {
    }
    /// Reports only its beginning.
    explicit LongPressGesture(std::function<void()> onPress);

    std::chrono::milliseconds duration{500};

private:
    bool touchBegan() override;
    void touchMoved() override;
    void touchEnded() override { finish(Phase::Ended); }
    void touchCancelled() override { finish(Phase::Cancelled); }
    void finish(Phase phase);

    std::function<void(const LongPressGesture&, Phase)> onPress_;
    Timer timer_;
};

/// A drag. A mouse that goes down on selectable text selects instead.
class PanGesture : public Gesture {
public:
    enum class Axis { Any, Horizontal, Vertical };

    PanGesture(Axis axis, std::function<void(const PanGesture&, Phase)> onPan) : axis(axis), onPan_(std::move(onPan)) {}

    /// The drag is taken only when it starts mainly along this axis.
    Axis axis;
    /// Asked when a touch goes down; true begins at once, as when a finger catches a list in flight.
    std::function<bool()> beginsAtOnce;

    /// The way since the drag began; inside `shouldBegin`, the way that led to it.
    QPointF translation() const { return touch().position - origin_; }
    /// The way since the former report.
    QPointF step() const { return step_; }
    /// Points a second; zero when the finger has rested.
    QPointF velocity() const;

private:
    bool touchBegan() override;
    void touchMoved() override;
    void touchEnded() override;
    void touchCancelled() override;
    void sample();

    std::function<void(const PanGesture&, Phase)> onPan_;
    QPointF origin_;
    QPointF step_;
    std::deque<std::pair<qint64, QPointF>> samples_;
};

/// A stroke in one direction. Reports once.
class SwipeGesture : public Gesture {
public:
    enum class Direction { Left, Right, Up, Down };

    SwipeGesture(Direction direction, std::function<void()> onSwipe)
        : direction_(direction), onSwipe_(std::move(onSwipe))
    {
    }

private:
    void touchMoved() override;

    Direction direction_;
    std::function<void()> onSwipe_;
};

/// Two fingers that part or close, or the wheel with Ctrl. Reports each step as a factor and its centre in the view.
class PinchGesture : public Gesture {
public:
    explicit PinchGesture(std::function<void(double factor, QPointF centre)> onPinch) : onPinch_(std::move(onPinch)) {}

private:
    bool touchBegan() override;
    void touchMoved() override;
    bool wheel(const Wheel& wheel) override;

    std::function<void(double, QPointF)> onPinch_;
    double span_ = 0;
};
