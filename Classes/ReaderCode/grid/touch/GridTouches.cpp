/*
 * Follows one touched cell from touch down to release. The end of a touch is a click unless a long
 * press has picked the cell up or the finger has left it. While a cell is held, its index outlives
 * the touch, so that the drop can still find it. A dragged cell follows the finger, changes places
 * with what lies under it, and near an edge waits for a change of page. Letting go stops that wait
 * too.
 */
#include "grid/touch/GridTouches.h"

#include "grid/GridRoles.h"

using namespace std::chrono_literals;
using Phase = Gesture::Phase;

namespace {

constexpr auto kPauseBeforePageChange = 100ms;
constexpr auto kStayOnEachPage = 900ms;

} // namespace

int GridTouches::indexAt(QPointF point) const
{
    return grid_.layout.indexAt(grid_.scroll.stage()->mapFromScene(point));
}

// ---- Clicks

void GridTouches::touch(QPointF point, Phase phase)
{
    GridView& view = grid_.view;
    GridViewProtocol& delegate = grid_.delegate();
    if (phase == Phase::Began) {
        const int index = indexAt(point);
        touchedIndex_ = delegate.gridViewSupportTouchAtIndex(view, index) ? index : -1;
        mayClick_ = touchedIndex_ >= 0;
        return delegate.gridViewTouchDownCellAtIndex(view, touchedIndex_, point);
    }

    // A held cell keeps its index, since `drop` still needs it. After a pick-up `mayClick` is
    // false, so a normal end reports neither a click nor a cancellation.
    const int index = hold_ ? touchedIndex_ : std::exchange(touchedIndex_, -1);
    const bool mayClick = std::exchange(mayClick_, false);
    if (phase == Phase::Ended && mayClick && indexAt(point) == index) {
        delegate.gridViewDidClickCellAtIndex(view, index);
        delegate.gridViewTouchEndedCellAtIndex(view, index);
    } else if (phase == Phase::Cancelled || mayClick) {
        delegate.gridViewTouchCancelCellAtIndex(view, index);
    }
}

void GridTouches::doubleTap(const Gesture& gesture)
{
    if (const int index = indexAt(gesture.touch().position); index >= 0)
        grid_.delegate().gridViewTapGestuse(grid_.view, gesture, index);
}

// ---- Long presses

void GridTouches::longPress(QPointF point, Phase phase)
{
    if (touchedIndex_ < 0) {
        pt_ = point;
    } else if (phase == Phase::Began) {
        pickUp(point);
    } else if (hold_ && phase != Phase::Changed) {
        drop(point);
    } else if (isDragging()) {
        hold_->finger = point;
        followFinger();
        if (grid_.delegate().gridViewSupportLongPressAtIndex(grid_.view, touchedIndex_))
            grid_.delegate().gridViewLongPressChangedAtIndex(grid_.view, touchedIndex_, point);
        findPlace();
    }
}

void GridTouches::pickUp(QPointF point)
{
    GridView& view = grid_.view;
    const bool reported = grid_.delegate().gridViewSupportLongPressAtIndex(view, touchedIndex_);
    GridViewCell* cell = grid_.cache.take(touchedIndex_);
    if (!cell || !(reported || view.canDragging))
        return;
    // A cell taken 10 left of its centre keeps its centre 10 right of the finger, so it does not
    // jump when it is picked up.
    hold_ = {.finger = point,
             .fingerToCenter = grid_.scroll.stage()->mapToScene(cell->center()) - point,
             .dragged = view.canDragging && grid_.delegate().gridViewSupportDraggingAtIndex(view, touchedIndex_)};
    mayClick_ = false;
    cell->bringToFront();
    if (reported)
        grid_.delegate().gridViewLongPressBeginAtIndex(view, touchedIndex_, point);
}

void GridTouches::drop(QPointF point)
{
    const int index = touchedIndex_;
    // Comes before the cell gets its frame, as `draggedCenter` must no longer answer for it. It
    // clears `touchedIndex_`, hence the copy.
    letGo();
    grid_.editor.change(true, [&] {
        if (grid_.delegate().gridViewSupportLongPressAtIndex(grid_.view, index))
            grid_.delegate().gridViewLongPressEndAtIndex(grid_.view, index, point);
        if (GridViewCell* cell = grid_.cache.find(index))
            cell->setFrame(grid_.layout.cellRect(index));
    });
    grid_.placer.startPrepareCells();
}

void GridTouches::renumber(const std::function<int(int)>& newIndex)
{
    if (touchedIndex_ >= 0)
        touchedIndex_ = newIndex(touchedIndex_);
    if (touchedIndex_ < 0)
        letGo();
}

void GridTouches::letGo()
{
    touchedIndex_ = -1;
    mayClick_ = false;
    hold_.reset();
    pageChange_.stop();
}

// ---- Dragging

std::optional<QPointF> GridTouches::draggedCenter(int index) const
{
    if (!isDragging() || index != touchedIndex_)
        return std::nullopt;
    // The finger is kept in scene coordinates, so the centre stays under it even when the stage
    // has moved with the scroll view.
    return grid_.scroll.stage()->mapFromScene(hold_->finger + hold_->fingerToCenter);
}

void GridTouches::followFinger()
{
    if (GridViewCell* cell = grid_.cache.find(touchedIndex_)) {
        cell->setCenter(*draggedCenter(touchedIndex_));
        cell->bringToFront();
    }
}

void GridTouches::findPlace()
{
    if (!isDragging() || hold_->changingPage)
        return;
    QRectF cell = grid_.layout.cellRect(touchedIndex_);
    cell.moveCenter(*draggedCenter(touchedIndex_));
    const int target = grid_.layout.indexAt(cell.center());
    // An empty `arrivedOver` equals no target, not even -1, so this holds the cell back only after
    // a change of page.
    if (hold_->arrivedOver == target)
        return;
    hold_->arrivedOver.reset();

    if (const int edge = grid_.view.canDragToOtherPage ? edgeUnder(cell) : 0) {
        hold_->changingPage = true;
        pageChange_.start(kPauseBeforePageChange, [this, page = grid_.pager.curPage() + edge] { carryToPage(page); });
    } else if (grid_.view.changePostionRuntime && target >= 0) {
        grid_.editor.moveCell(touchedIndex_, target, true, GridEditor::Mover::Finger);
    }
}

int GridTouches::edgeUnder(const QRectF& cell) const
{
    const GridLayout& layout = grid_.layout;
    const int page = grid_.pager.curPage();
    const double place = layout.along(cell.center() - layout.offsetOfPage(page));
    // A cell 90 wide on a page 300 long asks for the next page once its centre reaches 270, and
    // for the previous one at 30.
    const double reach = cell.width() / 3;
    if (place + reach >= layout.pageLength() && page + 1 < layout.numberOfPages())
        return 1;
    return place - reach <= 0 && page > 0 ? -1 : 0;
}

void GridTouches::carryToPage(int page)
{
    grid_.pager.jumpTo(page);
    if (!isDragging())
        return;
    // The finger stood still while the page moved beneath it, so the cell's place among the others
    // has to be computed anew.
    followFinger();
    hold_->changingPage = false;
    hold_->arrivedOver = grid_.layout.indexAt(*draggedCenter(touchedIndex_));
    // A cell held at the edge goes on by itself: after 900 ms `findPlace` sees the edge again and
    // waits another 100 ms, which makes about a page a second.
    pageChange_.start(kStayOnEachPage, [this] {
        hold_->arrivedOver.reset();
        findPlace();
    });
}
