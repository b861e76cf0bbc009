/*
 * Decides which cells exist, where they stand and when they are made. Each placing first takes
 * unwanted cells out of use, then shows those in sight, asking the data source for missing ones,
 * and only moves cells that are already kept ready nearby. Missing neighbours are made later by
 * the preparing timer, all together or one at a time. When that is done the queues are emptied and
 * the pager is told, as swipes may be waiting for it.
 */
#include "grid/cells/CellPlacer.h"

#include "grid/GridRoles.h"
#include "ui/view/Animation.h"

using namespace std::chrono_literals;

namespace {
constexpr auto kPauseBeforeFirstCell = 10ms;
} // namespace

// ---- Placing

void CellPlacer::relayoutCells(Entrance entrance)
{
    place(
        [&](int index) {
            // With `FromNextIndex`, a new cell 3 starts in the place of cell 4 and moves to its
            // own from there.
            return Start{grid_.layout.cellRect(entrance == Entrance::FromNextIndex ? index + 1 : index),
                         entrance == Entrance::FadingIn ? 0.0 : 1.0};
        },
        false);
}

void CellPlacer::relayoutCellsFrom(const GridLayout& former)
{
    // A cell new to the screen starts where the former layout had its index, and a leaving one
    // stays visible on its way out.
    place([&](int index) { return Start{former.cellRect(index)}; }, true);
}

void CellPlacer::place(const std::function<Start(int)>& startOf, bool leaversStayInSight)
{
    // Comes first, so that the data source can dequeue the cells freed here when it is asked for
    // new ones below.
    recycleUnwanted(leaversStayInSight);

    QList<int> inSight = grid_.layout.indexesIn(grid_.scroll.restingRect());
    // During a slide, what shows now differs from where the pages will rest, and both need cells.
    // An index in both lists does no harm: the second time its cell is already there.
    inSight += grid_.layout.indexesIn(grid_.scroll.shownRect());
    if (const int held = grid_.touches.heldIndex(); held >= 0)
        inSight.append(held);
    for (const int index : std::as_const(inSight)) {
        // Checked for each index again, because a held cell may lie past the end and a data source
        // may change the grid while it answers.
        if (index < grid_.layout.numberOfCells && isInSight(index))
            show(index, startOf(index));
    }

    for (const int index : grid_.layout.indexesIn(band())) {
        if (GridViewCell* cell = !isInSight(index) && isKeptReady(index) ? grid_.cache.take(index) : nullptr)
            cell->setFrame(grid_.layout.cellRect(index));
    }
}

void CellPlacer::show(int index, const Start& start)
{
    GridViewDataSourceProtocol* source = grid_.view.dataSource;
    GridViewCell* cell = grid_.cache.take(index);
    // A data source that causes a layout while it makes a cell would otherwise be asked for the
    // same index again, without end.
    if (!cell && source && !beingMade_.contains(index)) {
        beingMade_.insert(index);
        Animation::without([&] {
            cell = source->gridViewCellAtIndex(grid_.view, index);
            // The index stays empty, and the next placing asks again.
            if (!cell)
                return;
            cell->completed = false;
            grid_.cache.store(cell, index);
            grid_.scroll.stage()->addSubview(cell);
            // Set without animation, so that the frame and alpha given further down, outside this
            // block, can animate from here.
            cell->setFrame(start.frame);
            cell->setAlpha(start.alpha);
        });
        beingMade_.remove(index);
    }
    if (!cell)
        return;

    QRectF frame = grid_.layout.cellRect(index);
    // A dragged cell keeps its size but follows the finger instead of its place.
    if (const auto center = grid_.touches.draggedCenter(index))
        frame.moveCenter(*center);
    cell->setFrame(frame);
    cell->setAlpha(1);
    Animation::without([&] {
        // Marked before the call, so that a layout started from inside it does not ask a second
        // time. A cell taken back from a queue is still marked and is not laid out again.
        if (!std::exchange(cell->completed, true) && source)
            source->gridViewLayoutCell(grid_.view, *cell, index);
        cell->layoutIfNeeded();
    });
}

void CellPlacer::recycleUnwanted(bool staysInSight)
{
    for (const int index : grid_.cache.indexesInUse()) {
        if (index >= grid_.layout.numberOfCells) {
            // The index no longer exists, so the content must not be taken back if the count grows
            // again.
            grid_.cache.dirty(index);
        } else if (!isInSight(index) && !isKeptReady(index)) {
            // Sent to its new place first, so that it is seen moving there instead of vanishing.
            if (staysInSight)
                grid_.cache.find(index)->setFrame(grid_.layout.cellRect(index));
            grid_.cache.recycle(index, staysInSight);
        }
    }
}

bool CellPlacer::isInSight(int index) const
{
    const QRectF rect = grid_.layout.cellRect(index);
    return index == grid_.touches.heldIndex() || rect.intersects(grid_.scroll.restingRect()) ||
           rect.intersects(grid_.scroll.shownRect());
}

QRectF CellPlacer::band() const
{
    using enum GridLayout::Reach;
    const auto reach = !grid_.view.cacheSingle ? BothWays : grid_.pager.goesBack() ? Backward : Forward;
    return grid_.layout.band(grid_.scroll.restingRect(), grid_.view.cacheCapacity, reach);
}

bool CellPlacer::isKeptReady(int index) const
{
    if (!grid_.layout.cellRect(index).intersects(band()))
        return false;
    // Every cell in the band is kept, whatever the delegate or the count per page says.
    if (grid_.view.responseQuickly())
        return true;
    // With 6 cells on a page and a count of 2, index 7 is second on its page (7 % 6 = 1) and is
    // not kept, while index 8 (8 % 6 = 2) is.
    return grid_.layout.custom ? grid_.delegate().needCacheAtIndex(grid_.view, index)
                               : index % grid_.layout.cellsPerPage() >= grid_.view.noCacheCountForPage;
}

// ---- Preparing

void CellPlacer::startPrepareCells(std::chrono::milliseconds delay)
{
    recycleUnwanted();
    // Either way the neighbours are worked out when the timer fires, not now, so they fit the page
    // shown by then.
    if (grid_.view.prepareCellsSync)
        preparing_.start(delay, [this] { prepareCells(); });
    else
        preparing_.start(delay + kPauseBeforeFirstCell, [this] { prepareOneByOne(unpreparedNeighbours()); });
}

void CellPlacer::prepareCells()
{
    recycleUnwanted();
    for (const int index : unpreparedNeighbours())
        show(index, {grid_.layout.cellRect(index)});
    finishPreparing();
}

void CellPlacer::prepareOneByOne(QList<int> indexes)
{
    if (indexes.isEmpty())
        return finishPreparing();
    // The pages may have moved or changed during the pause.
    if (const int index = indexes.takeFirst(); index < grid_.layout.numberOfCells && isKeptReady(index))
        show(index, {grid_.layout.cellRect(index)});
    // Each round passes on a list that is one shorter, until the empty one ends the preparing.
    preparing_.start(grid_.view.intervalForPrepareCell, [this, indexes] { prepareOneByOne(indexes); });
}

QList<int> CellPlacer::unpreparedNeighbours() const
{
    QList<int> indexes = grid_.layout.indexesIn(band());
    indexes.removeIf([this](int index) { return grid_.cache.find(index) || !isKeptReady(index); });
    const QList<int> visible = grid_.layout.indexesIn(grid_.scroll.restingRect());
    if (!visible.isEmpty()) {
        // Nearest to the visible cells first. With 4 and 5 visible, index 3 counts 1, 6 counts 1
        // and 8 counts 3; equal distances keep their order.
        std::ranges::stable_sort(indexes, {},
                                 [&](int index) { return std::max(visible.first() - index, index - visible.last()); });
    }
    return indexes;
}

void CellPlacer::finishPreparing()
{
    // Whatever still waits in a queue was not needed for the neighbours, so its memory is given
    // back.
    grid_.cache.clearQueues();
    grid_.pager.neighboursArePrepared();
}

// ---- Giving memory back

void CellPlacer::releaseNoCacheCells()
{
    stopPrepareCells();
    recycleUnwanted();
    // Nothing new was prepared, but the queues must still be emptied and waiting swipes let
    // through.
    finishPreparing();
}

void CellPlacer::releaseCacheQueueNoDisplay()
{
    stopPrepareCells();
    for (const int index : grid_.cache.indexesInUse()) {
        // Cells kept ready are not spared here; `finishPreparing` then discards them with the
        // queues.
        if (!isInSight(index))
            grid_.cache.recycle(index);
    }
    finishPreparing();
}
