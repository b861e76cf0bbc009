/*
 * Keeps cells, layout and pages in step with the data source, either by starting over or by
 * renumbering the cells that exist. Reloads drop the cells, arrange the grid anew and jump to a
 * page; a reload asked for through reflush drops them at once and leaves the rest to the next
 * layout pass. Edits go through a fixed order: check the count, renumber, recount, then lay out.
 * The check must come first, since it compares the old count in the layout with the new one of the
 * data source.
 */
#include "grid/cells/GridEditor.h"

#include "grid/GridRoles.h"
#include "ui/view/Animation.h"

using namespace std::chrono_literals;
using Entrance = CellPlacer::Entrance;

namespace {

constexpr Timing kEdit{200ms};

int countBelow(const QList<int>& sorted, int index)
{
    return int(std::ranges::lower_bound(sorted, index) - sorted.begin());
}

} // namespace

// ---- Layout passes and reloads

void GridEditor::expectData()
{
    hasData_ = true;
    reflush(false, false);
}

void GridEditor::layoutPass()
{
    if (!hasData_)
        return;
    const GridLayout former = grid_.layout;
    // Taken out before anything is called, so that a reflush asked for during this pass is kept
    // for the next one instead of being wiped at the end.
    const auto reflush = std::exchange(reflush_, std::nullopt);
    if (reflush)
        grid_.arranger.replaceSideViews();
    grid_.arranger.arrange();
    if (grid_.layout.pageSize != former.pageSize || reflush)
        grid_.pager.finishAnimation();

    if (reflush && reflush->page)
        grid_.pager.jumpTo(*reflush->page);
    former.pageSize.isEmpty() ? grid_.placer.relayoutCells() : grid_.placer.relayoutCellsFrom(former);
    if (reflush)
        grid_.pager.confirmPage();
    if (reflush && reflush->load)
        grid_.placer.startPrepareCells();
    grid_.turns.pagesChanged();
}

void GridEditor::rebuild()
{
    if (!hasData_)
        return;
    grid_.pager.finishAnimation();
    // The page is read only after the move has been finished, so a glide under way counts with the
    // page it was heading for.
    replaceCells(grid_.pager.curPage());
    grid_.placer.startPrepareCells();
}

void GridEditor::reloadDataToPage(int page)
{
    grid_.pager.abandonAnimation();
    replaceCells(page);
    grid_.pager.comeToRest();
}

void GridEditor::replaceCells(int page)
{
    hasData_ = true;
    // This reload does all that a waiting one would, so the waiting one and its page are
    // forgotten.
    reflush_.reset();
    dropCells();
    grid_.arranger.replaceSideViews();
    grid_.arranger.arrange();
    grid_.pager.jumpTo(page);
    grid_.pager.confirmPage();
}

void GridEditor::dropCells()
{
    grid_.placer.stopPrepareCells();
    grid_.touches.letGo();
    grid_.cache.clear();
    grid_.turns.pagesChanged();
}

void GridEditor::reflush(bool load, bool reload)
{
    if (reload)
        dropCells();
    if (!reflush_)
        reflush_.emplace();
    // Requests add up until the layout pass: a later call without `load` or `reload` does not
    // cancel an earlier one that had it.
    reflush_->load |= load;
    reflush_->reload |= reload;
    grid_.view.setNeedsLayout();
}

bool GridEditor::defersPage(int page)
{
    if (!reflush_ || !reflush_->reload)
        return false;
    reflush_->page = page;
    return true;
}

// ---- Edits

void GridEditor::reloadCells(const QList<int>& indexes, bool animated)
{
    change(animated, [&] {
        for (const int index : indexes)
            grid_.cache.dirty(index);
        grid_.placer.relayoutCells();
    });
}

void GridEditor::insertCells(QList<int> newIndexes, bool animated)
{
    std::ranges::sort(newIndexes);
    if (!addsUp("insert", newIndexes, 1))
        return;
    // The new indexes are final positions, so they must be applied in ascending order. Inserting 1
    // and 3 moves old cell 2 to 3, and then to 4 because 3 is now taken.
    renumber([&](int index) {
        for (const int inserted : std::as_const(newIndexes))
            index += inserted <= index;
        return index;
    });
    grid_.arranger.recount(grid_.layout.numberOfCells + int(newIndexes.size()));
    change(animated, [this] { grid_.placer.relayoutCells(Entrance::FadingIn); });
    grid_.placer.startPrepareCells();
}

void GridEditor::deleteCells(QList<int> oldIndexes, bool animated)
{
    std::ranges::sort(oldIndexes);
    if (!addsUp("delete", oldIndexes, -1))
        return;
    Animation::runIf(animated, &grid_.view, kEdit, [&] {
        for (const int index : std::as_const(oldIndexes))
            grid_.cache.dirty(index);
    });
    // A deleted cell gets -1, the others close up. Deleting 1 and 3 turns cell 4 into 2, as two
    // deleted indexes lie below it.
    renumber([&](int index) {
        return std::ranges::binary_search(oldIndexes, index) ? -1 : index - countBelow(oldIndexes, index);
    });
    grid_.arranger.recount(grid_.layout.numberOfCells - int(oldIndexes.size()));
    change(animated, [&] { grid_.placer.relayoutCells(animated ? Entrance::FromNextIndex : Entrance::InPlace); });
}

void GridEditor::moveCell(int from, int to, bool animated, Mover mover)
{
    const int lower = std::min(from, to);
    const int upper = std::max(from, to);
    if (lower < 0 || upper >= grid_.layout.numberOfCells)
        return qWarning("A grid of %d cells cannot move %d to %d", grid_.layout.numberOfCells, from, to);
    if (from == to || !grid_.delegate().gridViewShouldCellMoveFromIndex(grid_.view, from, to))
        return;
    grid_.cache.take(from);
    // Only the cells between the two places shift, by one towards the gap. Moving 1 to 3 turns 2
    // into 1 and 3 into 2; moving 3 to 1 turns 1 into 2 and 2 into 3.
    renumber([&](int index) {
        return index == from ? to : index < lower || index > upper ? index : index + (from < to ? -1 : 1);
    });
    // Before any cell is asked for by its new number.
    if (mover == Mover::Finger)
        grid_.delegate().gridViewCellMoveFromIndex(grid_.view, from, to);
    change(animated, [this] { grid_.placer.relayoutCells(); });
}

void GridEditor::change(bool animated, const std::function<void()>& changes)
{
    // A picture that is taken while cells move is stale again when they have arrived.
    Animation::runIf(animated, &grid_.view, kEdit, changes, [this](bool) { grid_.turns.pagesChanged(); });
    // The completion above speaks for the end of the animation, this for its beginning.
    if (animated)
        grid_.turns.pagesChanged();
}

void GridEditor::renumber(const std::function<int(int)>& newIndex)
{
    grid_.cache.renumber(newIndex);
    grid_.touches.renumber(newIndex);
}

bool GridEditor::addsUp(const char* edit, const QList<int>& sortedIndexes, int sign)
{
    const int before = grid_.layout.numberOfCells;
    const int after = grid_.countCells();
    const int listed = int(sortedIndexes.size());
    // Inserted indexes refer to the new count and deleted ones to the old, which is the larger in
    // each case: deleting cell 9 of 10 is valid though only 9 remain.
    const bool exist = listed == 0 || (sortedIndexes.first() >= 0 && sortedIndexes.last() < std::max(before, after));
    if (before + sign * listed == after && exist && std::ranges::adjacent_find(sortedIndexes) == sortedIndexes.end())
        return true;
    qWarning("%s前后的cell个数不一致.%s前:%d , %s后:%d ,%s个数：%d", edit, edit, before, edit, after, edit, listed);
    reloadDataToPage(grid_.pager.curPage());
    return false;
}
