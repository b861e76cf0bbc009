#pragma once

#include "grid/GridViewCell.h"

#include <map>

class GridRoles;

/// The cells that a grid holds: those in use, by index, and those that wait in a reuse queue.
///
/// A queued cell stays in the view tree, transparent. Until it is dirtied or dequeued it still carries its index's
/// content, and is taken back as it is.
class CellCache {
public:
    explicit CellCache(GridRoles& grid) : grid_(grid) {}

    /// The cell in use, or null.
    GridViewCell* find(int index) const;
    /// The same, or else a queued cell that comes back into use.
    GridViewCell* take(int index);
    void store(GridViewCell* cell, int index);

    /// Out of use, into its queue if there is room. `staysInSight` is for a cell that is still moving away.
    void recycle(int index, bool staysInSight = false);
    /// What the cell for `index` carries is stale.
    void dirty(int index);
    /// A dirty cell, if there is one, before any other.
    GridViewCell* dequeue(const QString& identifiy);
    void clearQueues();
    void clear();

    /// Gives every cell that carries an index the one that `newIndex` answers for it.
    void renumber(const std::function<int(int)>& newIndex);

    QList<int> indexesInUse() const;
    /// Those in use, then the queued ones.
    QList<int> indexes() const;
    int reuseCount(const QString& identifiy) const;
    int reuseCount() const;

private:
    /// In a queue, the complement of its former index holds a dirty cell.
    using Cells = std::map<int, GridViewCell*>;

    void enqueue(GridViewCell* cell, int key);
    void debugCaches(const char* label) const;

    GridRoles& grid_;
    Cells cellCache_;
    std::map<QString, Cells> reuseCellQueue_;
};
