#include "grid/paging/ScrollViewForGridView.h"

#include "ui/view/Animation.h"

using namespace std::chrono_literals;
using Phase = Gesture::Phase;
using Swipe = GridViewProtocol::Swipe;

namespace {
constexpr Timing kBounce{400ms, QEasingCurve::Linear};
} // namespace

ScrollViewForGridView::ScrollViewForGridView(ScrollViewForGridViewProtocol& delegate)
    : ScrollView(Qt::Horizontal), delegate_(delegate), stage_(content()->add())
{
    showsScrollIndicator = false;
    stage_->passesTouches = true;

    longGesture_ = addGesture<LongPressGesture>([this](const LongPressGesture& press, Phase phase) {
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
    uprightSwipes_ = {addSwipe(Up, Swipe::Left), addSwipe(Down, Swipe::Right)};

    ask(panGesture());
    ask(panGesture_);
    ask(panGestureForTrack_);
}

void ScrollViewForGridView::ask(Gesture* gesture)
{
    gesture->shouldBegin = [this, gesture] {
        return delegate_.scrollViewShouldBegin(*gesture, inLongPress_ ? longGesture_ : nullptr);
    };
}

void ScrollViewForGridView::setFlipPageModel(FlipPageModel model, bool horizontal, bool canBounce)
{
    setDirections(horizontal ? Qt::Horizontal : Qt::Vertical);
    bounces = canBounce;
    scrollEnabled = model == FlipPageModel::Paging || model == FlipPageModel::FreeScrolling;
    pagingEnabled = model == FlipPageModel::Paging;
    panGesture_->enabled = isDrawnTurn(model);
    panGestureForTrack_->enabled = !isDrawnTurn(model) && model != FlipPageModel::ReportedSwipes;
    const bool swipes = !isDrawnTurn(model) && !scrollEnabled;
    for (Gesture* swipe : sidewaysSwipes_)
        swipe->enabled = swipes && horizontal;
    for (Gesture* swipe : uprightSwipes_)
        swipe->enabled = swipes && !horizontal;
}

// ---- Sliding

void ScrollViewForGridView::slideFrom(QPointF shownOffset, std::chrono::milliseconds duration,
                                      std::function<void()> done)
{
    slide_.renewLifetime();
    sliding_ = true;
    const QPointF way = contentOffset() - shownOffset;
    stage_->setPosition(way);
    Animation::tween(
        slide_, {duration}, [this, way](double progress) { shiftStage(way * (1 - progress)); },
        [this, done = std::move(done)] {
            sliding_ = false;
            done();
        });
}

void ScrollViewForGridView::bounce(QPointF way)
{
    if (sliding_)
        return;
    slide_.renewLifetime();
    Animation::tween(slide_, kBounce,
                     [this, way](double progress) { shiftStage(way * (std::abs(2 * progress - 1) - 1)); });
}

void ScrollViewForGridView::stopSliding()
{
    slide_.renewLifetime();
    sliding_ = false;
    stage_->setPosition({});
}

void ScrollViewForGridView::shiftStage(QPointF shift)
{
    stage_->setPosition({Metric::snapped(shift.x()), Metric::snapped(shift.y())});
    delegate_.scrollViewDidSlide();
}

// ---- Touches

bool ScrollViewForGridView::touchBegan(const Touch& touch)
{
    tracksTouch_ = touch.tapCount < 2;
    if (tracksTouch_)
        delegate_.scrollViewTouch(touch, Phase::Began);
    return true;
}

void ScrollViewForGridView::endTouch(const Touch& touch, Phase phase)
{
    if (std::exchange(tracksTouch_, false))
        delegate_.scrollViewTouch(touch, phase);
}
