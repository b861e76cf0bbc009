/*
 * Sets up the gestures of a grid's surface once, then only switches them on and off as the page
 * model changes. The gestures passed to `ask` begin with the delegate's consent alone. Plain
 * touches are reported beside them, and a touch that was reported as begun is ended at most once.
 */
#include "grid/paging/ScrollViewForGridView_3_0.h"

using Phase = Gesture::Phase;
using Swipe = GridViewProtocol::Swipe;

ScrollViewForGridView_3_0::ScrollViewForGridView_3_0(ScrollViewForGridViewProtocol& delegate)
    : ScrollViewForGridView(delegate)
{
    longGesture_ = addGesture<LongPressGesture>([this](const LongPressGesture& press, Phase phase) {
        // Kept for `ask`, through which the delegate learns that the touch of a beginning gesture
        // is already a long press.
        inLongPress_ = phase == Phase::Began || phase == Phase::Changed;
        delegate_.scrollViewLongGesture(press.touch(), phase);
    });
    longGesture_->exclusive = false;
    tapGesture_ = addGesture<TapGesture>([this] { delegate_.scrollViewTapGesture(*tapGesture_); }, 2);
    tapGesture_->exclusive = false;

    panGesture_ = addGesture<PanGesture>(PanGesture::Axis::Any, [this](const PanGesture& pan, Phase phase) {
        delegate_.scrollViewPanGesture(pan.touch(), phase);
    });
    panGestureForTrack_ = addGesture<PanGesture>(PanGesture::Axis::Any, [this](const PanGesture& pan, Phase phase) {
        // The drag takes the touch over, so it ends here as cancelled. The `touchEnded` that
        // follows finds `tracksTouch_` cleared and reports nothing.
        if (phase == Phase::Began)
            endTouch(pan.touch(), Phase::Cancelled);
        delegate_.scrollViewTrackPanGesture(pan.touch(), phase);
    });
    panGestureForTrack_->exclusive = false;

    // A swipe shares its touch: what lies in a cell may be dragged by the same movement.
    const auto addSwipe = [this](SwipeGesture::Direction way, Swipe reported) -> Gesture* {
        auto* swipe = addGesture<SwipeGesture>(way, [this, reported] { delegate_.scrollViewSwipeAction(reported); });
        swipe->exclusive = false;
        ask(swipe);
        return swipe;
    };
    using enum SwipeGesture::Direction;
    sidewaysSwipes_ = {addSwipe(Left, Swipe::Left), addSwipe(Right, Swipe::Right)};
    // Up is reported as left and down as right, so the delegate handles both axes alike.
    uprightSwipes_ = {addSwipe(Up, Swipe::Left), addSwipe(Down, Swipe::Right)};

    ask(panGesture());
    ask(panGesture_);
    ask(panGestureForTrack_);
}

void ScrollViewForGridView_3_0::ask(Gesture* gesture)
{
    gesture->shouldBegin = [this, gesture] {
        return delegate_.scrollViewShouldBegin(*gesture, inLongPress_ ? longGesture_ : nullptr);
    };
}

void ScrollViewForGridView_3_0::setFlipPageModel(FlipPageModel model, bool horizontal, bool canBounce)
{
    setDirections(horizontal ? Qt::Horizontal : Qt::Vertical);
    bounces = canBounce;
    scrollEnabled = model == FlipPageModel::Paging || model == FlipPageModel::FreeScrolling;
    pagingEnabled = model == FlipPageModel::Paging;
    panGesture_->enabled = isDrawnTurn(model);
    panGestureForTrack_->enabled = !isDrawnTurn(model) && model != FlipPageModel::ReportedSwipes;
    // Swipes are left to the models that neither scroll nor draw their turn, and then only the
    // pair along the grid's axis listens.
    const bool swipes = !isDrawnTurn(model) && !scrollEnabled;
    for (Gesture* swipe : sidewaysSwipes_)
        swipe->enabled = swipes && horizontal;
    for (Gesture* swipe : uprightSwipes_)
        swipe->enabled = swipes && !horizontal;
}

bool ScrollViewForGridView_3_0::touchBegan(const Touch& touch)
{
    // From the second tap on, a touch is reported neither at its beginning nor at its end; it
    // belongs to the double tap.
    tracksTouch_ = touch.tapCount < 2;
    if (tracksTouch_)
        delegate_.scrollViewTouch(touch, Phase::Began);
    return true;
}

void ScrollViewForGridView_3_0::endTouch(const Touch& touch, Phase phase)
{
    if (std::exchange(tracksTouch_, false))
        delegate_.scrollViewTouch(touch, phase);
}
