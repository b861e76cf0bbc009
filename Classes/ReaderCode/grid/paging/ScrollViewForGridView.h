#pragma once

#include "grid/FlipPageModel.h"
#include "grid/GridViewProtocol.h"
#include "ui/lists/ScrollView.h"

/// What the scroll view's gestures and touches report, besides scrolling.
class ScrollViewForGridViewProtocol {
public:
    virtual ~ScrollViewForGridViewProtocol() = default;

    virtual void scrollViewSwipeAction(GridViewProtocol::Swipe direction) = 0;
    /// The pan that turns a drawn page.
    virtual void scrollViewPanGesture(const Touch&, Gesture::Phase) = 0;
    /// Only watches a drag that scrolls or swipes.
    virtual void scrollViewTrackPanGesture(const Touch&, Gesture::Phase) = 0;
    virtual void scrollViewLongGesture(const Touch&, Gesture::Phase) = 0;
    virtual void scrollViewTapGesture(const Gesture&) = 0;
    /// Only Began, Ended and Cancelled.
    virtual void scrollViewTouch(const Touch&, Gesture::Phase) = 0;
    /// `longPress` is the one that the same touch has become, if any.
    virtual bool scrollViewShouldBegin(const Gesture& gesture, const Gesture* longPress) = 0;
    /// What is shown has moved while the offset stood still.
    virtual void scrollViewDidSlide() = 0;
};

/// The surface of a grid: scrolls or listens for swipes and pans as the model says, and slides on its own.
///
/// A slide moves only what is shown. The offset is already where the slide ends.
class ScrollViewForGridView : public ScrollView {
public:
    explicit ScrollViewForGridView(ScrollViewForGridViewProtocol& delegate);

    void setFlipPageModel(FlipPageModel model, bool horizontal, bool canBounce);
    void setSupportDoubleTap(bool supports) { tapGesture_->enabled = supports; }

    /// The superview of the cells.
    View* stage() const { return stage_; }
    /// The part of the content at the offset, and the part that is seen at this moment.
    QRectF restingRect() const { return visibleRect(); }
    QRectF shownRect() const { return visibleRect().translated(-stage_->position()); }

    void slideFrom(QPointF shownOffset, std::chrono::milliseconds duration, std::function<void()> done);
    /// Goes `way` beyond the offset and comes back.
    void bounce(QPointF way);
    bool isSliding() const { return sliding_; }
    /// Jumps to the end, without a call of `done`.
    void stopSliding();

    bool touchBegan(const Touch& touch) override;
    void touchEnded(const Touch& touch) override { endTouch(touch, Gesture::Phase::Ended); }
    void touchCancelled(const Touch& touch) override { endTouch(touch, Gesture::Phase::Cancelled); }

private:
    void ask(Gesture* gesture);
    void endTouch(const Touch& touch, Gesture::Phase phase);
    void shiftStage(QPointF shift);

    ScrollViewForGridViewProtocol& delegate_;
    View* stage_;
    Gesture* longGesture_;
    Gesture* tapGesture_;
    Gesture* panGesture_;
    Gesture* panGestureForTrack_;
    std::vector<Gesture*> sidewaysSwipes_;
    std::vector<Gesture*> uprightSwipes_;
    bool tracksTouch_ = false;
    bool inLongPress_ = false;
    bool sliding_ = false;
    Lifetime slide_;
};
