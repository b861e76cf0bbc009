#pragma once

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

/// The surface of a grid, which scrolls and also slides on its own.
///
/// A slide moves only what is shown. The offset is already where the slide ends.
class ScrollViewForGridView : public ScrollView {
public:
    explicit ScrollViewForGridView(ScrollViewForGridViewProtocol& delegate);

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

protected:
    ScrollViewForGridViewProtocol& delegate_;

private:
    void shiftStage(QPointF shift);

    View* stage_;
    bool sliding_ = false;
    Lifetime slide_;
};
