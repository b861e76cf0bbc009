/*
 * Shifts the stage that holds the cells, so that what is shown moves while the scroll offset
 * stands still. Slides and bounces share one lifetime: a new slide replaces either, while a bounce
 * gives way to a running slide. Their steps pass through one function, which also tells the
 * delegate.
 */
#include "grid/paging/ScrollViewForGridView.h"

#include "ui/view/Animation.h"

using namespace std::chrono_literals;

namespace {
constexpr Timing kBounce{400ms, QEasingCurve::Linear};
} // namespace

ScrollViewForGridView::ScrollViewForGridView(ScrollViewForGridViewProtocol& delegate)
    : ScrollView(Qt::Horizontal), delegate_(delegate), stage_(content()->add())
{
    stage_->passesTouches = true;
}

void ScrollViewForGridView::slideFrom(QPointF shownOffset, std::chrono::milliseconds duration,
                                      std::function<void()> done)
{
    slide_.renewLifetime();
    sliding_ = true;
    // With the offset already at 300 and 100 still shown, the stage starts at 200 and runs back to
    // 0.
    const QPointF way = contentOffset() - shownOffset;
    stage_->setPosition(way);
    Animation::tween(
        slide_, {duration}, [this, way](double progress) { shiftStage(way * (1 - progress)); },
        [this, done = std::move(done)] {
            // Cleared first, so that `done` finds the slide over and may start another.
            sliding_ = false;
            done();
        });
}

void ScrollViewForGridView::bounce(QPointF way)
{
    if (sliding_)
        return;
    slide_.renewLifetime();
    // The factor is 0 at both ends and -1 half-way, where the stage stands at -`way`.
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
