/*
 * Moves cells between the map of those in use and the reuse queues, and disposes of those that no
 * queue takes. `recycle` files a cell under its index with its content intact, `dirty` under a
 * negative key because the content is stale. `take` brings back only the first kind; `dequeue`
 * hands out either to be filled anew. The maps hold plain pointers, so a cell must be in one of
 * them at a time, and a dequeued cell is in none until it is stored again.
 */
#include "grid/cells/CellCache.h"

#include "grid/GridRoles.h"
#include "ui/view/Animation.h"

using namespace std::chrono_literals;

namespace {

constexpr auto kLinger = 300ms;

/// Never inside the call: a page that moves on to the next cell must not leave the window in between, or it is drawn
/// anew. A cell that is moving or fading away finishes that first.
void discard(GridViewCell* cell)
{
    cell->userInteractionEnabled = false;
    // Frame and alpha hold the target, position and opacity what shows at the moment; a difference
    // means that the cell is still on its way.
    if (cell->frame().topLeft() != cell->position() || cell->alpha() != cell->opacity())
        return MainQueue::after(cell, kLinger, [cell] { cell->dispose(); });
    cell->setOpacity(0);
    MainQueue::post(cell, [cell] { cell->dispose(); });
}

} // namespace

GridViewCell* CellCache::find(int index) const
{
    const auto found = cellCache_.find(index);
    return found == cellCache_.end() ? nullptr : found->second;
}

GridViewCell* CellCache::take(int index)
{
    if (GridViewCell* cell = find(index); cell || index < 0)
        return cell;
    for (auto& [identifiy, queue] : reuseCellQueue_) {
        // The index is not negative here, so a dirty cell is not found. The entry moves over with
        // its key, which `find` has just shown to be free in the other map.
        if (auto queued = queue.extract(index)) {
            GridViewCell* cell = queued.mapped();
            cellCache_.insert(std::move(queued));
            cell->setAlpha(1);
            debugCaches("resueQueue -> cellCache");
            return cell;
        }
    }
    return nullptr;
}

void CellCache::store(GridViewCell* cell, int index)
{
    // Replaces an entry without discarding its cell, so call it only when `take` has found none
    // for the index.
    cellCache_[index] = cell;
    cell->indexNumber = index;
    debugCaches("setCell to cellCache");
}

void CellCache::recycle(int index, bool staysInSight)
{
    const auto used = cellCache_.extract(index);
    if (!used)
        return;
    if (!staysInSight)
        used.mapped()->setAlpha(0);
    enqueue(used.mapped(), index);
    debugCaches("_cellCache -> reuseQueue");
}

void CellCache::dirty(int index)
{
    // Taken rather than found, so that a queued cell with the stale content is caught too.
    GridViewCell* cell = take(index);
    if (!cell)
        return;
    cellCache_.erase(index);
    cell->indexNumber = -1;
    cell->setAlpha(0);
    // The complement is negative for every index, 0 included: 0 becomes -1 and 7 becomes -8. A
    // minus sign would leave 0 looking intact.
    enqueue(cell, ~index);
    debugCaches("dirtyOneCellOfCacheAndQueueWithNumber0");
}

void CellCache::enqueue(GridViewCell* cell, int key)
{
    // Asked before the cell is added: with a maximum of 4, a queue that already holds four turns
    // it away.
    if (!grid_.delegate().gridViewCanReuseThisCell(grid_.view, *cell))
        return discard(cell);
    // Two cells can meet under one key, for instance when the same index is dirtied twice. The
    // newer stays and the older is discarded.
    if (GridViewCell* former = std::exchange(reuseCellQueue_[cell->identifiy][key], cell))
        discard(former);
}

GridViewCell* CellCache::dequeue(const QString& identifiy)
{
    Cells& queue = reuseCellQueue_[identifiy];
    if (queue.empty())
        return nullptr;
    // The smallest key comes first, so of -8, 2 and 5 the dirty cell at -8 goes, and intact
    // content is kept for longer.
    GridViewCell* cell = queue.extract(queue.begin()).mapped();
    cell->removeFromSuperview();
    cell->indexNumber = -1;
    cell->completed = true;
    return cell;
}

void CellCache::clearQueues()
{
    if (reuseCount() == 0)
        return;
    // The queues are empty before the first cell goes, so nobody can be handed a cell that is
    // about to be disposed of.
    for (const auto& [identifiy, queue] : std::exchange(reuseCellQueue_, {})) {
        for (const auto& [key, cell] : queue)
            discard(cell);
    }
    debugCaches("clearAllQueue");
}

void CellCache::clear()
{
    for (const auto& [index, cell] : std::exchange(cellCache_, {})) {
        // Hidden at once even if the caller is inside an animation, so that the old cells do not
        // fade over the new ones.
        Animation::without([cell = cell] { cell->setAlpha(0); });
        discard(cell);
    }
    clearQueues();
}

void CellCache::renumber(const std::function<int(int)>& newIndex)
{
    const auto renumberAll = [&](Cells& cells) {
        // Rebuilt from an emptied map, because a new number may still be taken by a cell that has
        // not moved yet: after an insertion at 2, cell 2 becomes 3 while 3 is waiting to become 4.
        // `newIndex` must not give two cells the same number, or one would be lost.
        for (const auto& [key, cell] : std::exchange(cells, {})) {
            if (key >= 0)
                cell->indexNumber = newIndex(key);
            // A dirty cell keeps its key, since it no longer belongs to any index.
            cells[key < 0 ? key : cell->indexNumber] = cell;
        }
    };
    renumberAll(cellCache_);
    for (auto& [identifiy, queue] : reuseCellQueue_)
        renumberAll(queue);
}

QList<int> CellCache::indexesInUse() const
{
    QList<int> all;
    for (const auto& [index, cell] : cellCache_)
        all.append(index);
    return all;
}

QList<int> CellCache::indexes() const
{
    QList<int> all = indexesInUse();
    for (const auto& [identifiy, queue] : reuseCellQueue_) {
        // Starts behind the negative keys, which belong to dirty cells.
        for (auto entry = queue.lower_bound(0); entry != queue.end(); ++entry)
            all.append(entry->first);
    }
    return all;
}

int CellCache::reuseCount(const QString& identifiy) const
{
    const auto found = reuseCellQueue_.find(identifiy);
    return found == reuseCellQueue_.end() ? 0 : int(found->second.size());
}

int CellCache::reuseCount() const
{
    int count = 0;
    for (const auto& [identifiy, queue] : reuseCellQueue_)
        count += int(queue.size());
    return count;
}

void CellCache::debugCaches(const char* label) const
{
    if (!grid_.view.trackCaches)
        return;
    qInfo("  ");
    qInfo("=======================trackCaches[%s]=======================", label);
    qInfo("cellCache:[%d]", int(cellCache_.size()));
    qInfo("********************trackCaches[%s]************************", label);
}
