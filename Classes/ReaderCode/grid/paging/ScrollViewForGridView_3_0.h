/*
 * Joins the input of a grid to its sliding surface. The model decides which gestures are enabled,
 * and the delegate is asked before a swipe or a pan begins. A touch is tracked from its beginning
 * to its first end or cancellation.
 */
#pragma once

#include "grid/FlipPageModel.h"
#include "grid/paging/ScrollViewForGridView.h"

/// Adds the input: scrolls or listens for swipes and pans as the model says, and reports touches.
class ScrollViewForGridView_3_0 : public ScrollViewForGridView {
public:
    explicit ScrollViewForGridView_3_0(ScrollViewForGridViewProtocol& delegate);

    void setFlipPageModel(FlipPageModel model, bool horizontal, bool canBounce);
    void setSupportDoubleTap(bool supports) { tapGesture_->enabled = supports; }

    bool touchBegan(const Touch& touch) override;
    void touchEnded(const Touch& touch) override { endTouch(touch, Gesture::Phase::Ended); }
    void touchCancelled(const Touch& touch) override { endTouch(touch, Gesture::Phase::Cancelled); }

private:
    void ask(Gesture* gesture);
    void endTouch(const Touch& touch, Gesture::Phase phase);

    Gesture* longGesture_;
    Gesture* tapGesture_;
    Gesture* panGesture_;
    Gesture* panGestureForTrack_;
    std::vector<Gesture*> sidewaysSwipes_;
    std::vector<Gesture*> uprightSwipes_;
    // Set while a touch that was reported as begun still owes the delegate its end.
    bool tracksTouch_ = false;
    bool inLongPress_ = false;
};
