/*
 * Moves the grid from page to page and tells the delegate of each change of page and of the coming
 * to rest. Code and swipes enter through setPage, which jumps, slides, or leaves a drawn turn to
 * `turns`; drags come in through the scroll view's callbacks. A glide keeps its goal in glidingTo_
 * and notes pages as it passes them, whereas a quick slide has offset and page at the goal from
 * the start and only shows the way there. Jumps set the offset quietly, so that the scroll
 * callback does not answer them, and then note the page and lay out the cells themselves.
 */
#include "grid/paging/GridPager.h"

#include "grid/GridRoles.h"
#include "ui/view/Animation.h"

#include <QScopedValueRollback>

using namespace std::chrono_literals;
using Swipe = GridViewProtocol::Swipe;

namespace {

constexpr double kSlideMsPerPoint = 0.5859375;
constexpr auto kShortestSlide = 300ms;
constexpr auto kPauseAfterGlide = 100ms;
/// As shares of a page.
constexpr double kDragThatTurns = 1.0 / 50;
constexpr double kBounceReach = 0.25;
constexpr double kDragSlack = 5;

} // namespace

bool GridPager::hasPages() const
{
    return grid_.view.flipPageModel() != FlipPageModel::FreeScrolling;
}

// ---- Moves made by code

void GridPager::setPage(int page, bool animated)
{
    if (grid_.editor.defersPage(page))
        return;
    page = grid_.layout.clampedPage(page);
    const bool drawn = isDrawnTurn(grid_.view.flipPageModel());
    const bool onItsWay = grid_.turns.isTurning() || (animated && grid_.scroll.isSliding());
    // Without a drawn turn or a move under way the call goes on even for the current page, which
    // brings an offset that lies between pages back to its place.
    if (page == curPage_ && (drawn || onItsWay))
        return;

    if (animated && drawn) {
        finishAnimation();
        grid_.turns.turnTo(page);
    } else if (animated) {
        slideTo(page);
    } else {
        // stopMoving stands first because it has to run even when the page changes; behind the
        // `||` it would be skipped then.
        const bool changes = stopMoving() || page != curPage_;
        jumpTo(page);
        if (drawn)
            grid_.turns.pageJumped();
        else if (changes)
            comeToRest();
    }
}

void GridPager::jumpTo(int page)
{
    page = grid_.layout.clampedPage(page);
    moveQuietly([&] { grid_.scroll.setContentOffset(grid_.layout.offsetOfPage(page)); });
    if (hasPages())
        notePage(page);
    grid_.placer.relayoutCells();
}

void GridPager::slideTo(int page)
{
    // One slide at a time, so that no more than two pages are needed for it.
    if (grid_.scroll.isSliding() || grid_.turns.isTurning())
        finishAnimation();
    const QPointF from = grid_.scroll.contentOffset();
    const QPointF to = grid_.layout.offsetOfPage(page);
    // No slide means no callback at its end, so the rest is reported here, and only if something
    // was stopped.
    if (from == to) {
        if (stopMoving())
            comeToRest();
        return;
    }
    awaitsNeighbours_ = true;
    grid_.placer.stopPrepareCells();
    if (!grid_.view.responseQuickly() || !hasPages()) {
        // The scroll view animates the offset itself here. The page follows in
        // scrollViewDidScroll, and the end arrives in scrollViewDidEndScrollingAnimation.
        glidingTo_ = page;
        return grid_.scroll.setContentOffset(to, true);
    }

    glidingTo_.reset();
    // 768 points take 450 ms; anything up to 512 points takes the shortest time of 300 ms.
    const std::chrono::milliseconds duration(qRound(std::abs(grid_.layout.along(to - from)) * kSlideMsPerPoint));
    moveQuietly([&] { grid_.scroll.setContentOffset(to); });
    grid_.scroll.slideFrom(from, std::max(duration, kShortestSlide), [this] { comeToRest(); });
    notePage(page);
    grid_.placer.relayoutCells();
}

void GridPager::swipe(Swipe direction)
{
    if (isAnimation() || (grid_.view.gestureEscapeEnable && awaitsNeighbours_))
        return;
    if (grid_.view.flipPageModel() == FlipPageModel::ReportedSwipes)
        return grid_.delegate().gridViewSwipe(grid_.view, direction);

    // A swipe to the left brings the next page. A glide under way counts from its goal, not from
    // the page just passing.
    const int step = direction == Swipe::Left ? 1 : -1;
    const int page = glidingTo_.value_or(curPage_) + step;
    if (page == grid_.layout.clampedPage(page)) {
        grid_.moveOver.stopTracking();
        setPage(page, true);
    } else if (grid_.view.canBounce()) {
        grid_.scroll.bounce(grid_.layout.towards(step * kBounceReach * grid_.layout.pageLength()));
    }
}

// ---- Coming to rest

bool GridPager::isAnimation() const
{
    if (grid_.turns.isTurning())
        return true;
    switch (grid_.view.flipPageModel()) {
    case FlipPageModel::Paging: return grid_.scroll.isDragging() || grid_.scroll.isDecelerating();
    case FlipPageModel::Swipes:
    case FlipPageModel::ReportedSwipes: return grid_.scroll.isSliding() || glidingTo_;
    default: return false;
    }
}

void GridPager::finishAnimation()
{
    grid_.turns.finishNow();
    // Read before stopMoving, which forgets the goal.
    const int page = glidingTo_.value_or(curPage_);
    if (stopMoving()) {
        jumpTo(page);
        comeToRest();
    }
}

void GridPager::abandonAnimation()
{
    grid_.turns.abandon();
    stopMoving();
}

/// True when a move was under way whose end the delegate has yet to hear of.
bool GridPager::stopMoving()
{
    // Tests whether there is a goal, not its value, so a glide to page 0 counts. The slide has to
    // be asked about before it is stopped.
    const bool moving = std::exchange(glidingTo_, std::nullopt) || grid_.scroll.isSliding();
    grid_.scroll.stopSliding();
    return moving;
}

void GridPager::comeToRest(std::chrono::milliseconds pauseBeforePreparing)
{
    grid_.placer.startPrepareCells(pauseBeforePreparing);
    grid_.turns.pictureAhead();
    grid_.delegate().animationFinished(grid_.view);
}

// ---- Following the layout and the scroll view

void GridPager::adoptLayout(const QRectF& frame)
{
    // An offset across the paging axis is left over when the direction has changed, and calls for
    // a new offset just as a new size does.
    const bool reshaped =
        frame.size() != grid_.scroll.size() ||
        (grid_.layout.horizontal ? grid_.scroll.contentOffset().y() : grid_.scroll.contentOffset().x());
    const int page = grid_.layout.clampedPage(curPage_);
    const bool moving = grid_.scroll.isDragging() || grid_.scroll.isDecelerating() || glidingTo_;
    moveQuietly([&] {
        Animation::without([&] { grid_.scroll.setFrame(frame); });
        grid_.scroll.setContentSize(grid_.layout.contentSize());
        // A drag or glide keeps its offset as long as the shape is the same; otherwise the grid
        // would jump under the finger.
        if (hasPages() && (reshaped || !moving))
            grid_.scroll.setContentOffset(grid_.layout.offsetOfPage(page));
    });
    notePage(page);
}

void GridPager::moveQuietly(const std::function<void()>& move)
{
    const QScopedValueRollback quiet(dontScroll_, true);
    move();
}

void GridPager::notePage(int page)
{
    if (page == curPage_)
        return;
    goesBack_ = page < curPage_;
    // Both fields are set before the delegate is called, so that it finds the new page if it asks
    // for it.
    const int former = std::exchange(curPage_, page);
    grid_.delegate().gridViewPageScrolledFrom(grid_.view, former, page);
}

void GridPager::confirmPage()
{
    grid_.delegate().gridViewPageScrolledFrom(grid_.view, curPage_, curPage_);
}

void GridPager::scrollViewWillBeginDragging(ScrollView& scroll)
{
    glidingTo_.reset();
    // The starting page is kept because curPage_ changes halfway through a drag, and the turn must
    // count from where the finger began. On a page of 320 the threshold is 6.4 points; a drag that
    // went 30 and came back to 24 no longer asks for a turn.
    drag_ = {curPage_, DragIntent(grid_.layout.along(scroll.contentOffset()),
                                  grid_.layout.pageLength() * kDragThatTurns, kDragSlack)};
}

void GridPager::scrollViewDidScroll(ScrollView& scroll)
{
    if (dontScroll_)
        return;
    if (drag_)
        drag_->intent.moveTo(grid_.layout.along(scroll.contentOffset()));
    if (hasPages())
        notePage(grid_.layout.pageNear(scroll.contentOffset()));
    grid_.placer.relayoutCells();
}

void GridPager::scrollViewDidEndDragging(ScrollView&, bool willDecelerate)
{
    const auto drag = std::exchange(drag_, std::nullopt);
    if (drag && hasPages() && grid_.view.responseQuickly())
        slideTo(grid_.layout.clampedPage(drag->page + drag->intent.pages()));
    // Covers a drag that ends with nothing left to move; a slide reports its own rest.
    if (!willDecelerate && !grid_.scroll.isSliding())
        comeToRest();
}

void GridPager::scrollViewDidEndScrollingAnimation(ScrollView&)
{
    // Cleared first, so that the grid no longer counts as moving when the delegate hears of the
    // rest.
    glidingTo_.reset();
    comeToRest(grid_.view.flipPageModel() == FlipPageModel::ReportedSwipes ? 0ms : kPauseAfterGlide);
}
