#pragma once

#include "core/MainQueue.h"
#include "grid/cells/GridLayout.h"

#include <QSet>

class GridRoles;
class GridViewCell;

/// Decides which cells a grid needs: puts those in sight into their places, prepares a band of neighbours once the
/// pages rest, and recycles the others.
class CellPlacer {
public:
    /// Where a cell starts that has to be made, for a placement that runs inside an animation.
    enum class Entrance { InPlace, FadingIn, FromNextIndex };

    explicit CellPlacer(GridRoles& grid) : grid_(grid) {}

    void relayoutCells(Entrance entrance = Entrance::InPlace);
    /// Cells come from where `former` had them, and those that leave are seen to go to their new places.
    void relayoutCellsFrom(const GridLayout& former);

    /// Never makes a cell inside the call.
    void startPrepareCells(std::chrono::milliseconds delay = {});
    void stopPrepareCells() { preparing_.stop(); }
    void prepareCells();

    /// Drops the cells outside the band.
    void releaseNoCacheCells();
    /// Drops all that are out of sight.
    void releaseCacheQueueNoDisplay();

    bool isInSight(int index) const;

private:
    struct Start {
        QRectF frame;
        double alpha = 1;
    };

    void place(const std::function<Start(int index)>& startOf, bool leaversStayInSight);
    void show(int index, const Start& start);
    void recycleUnwanted(bool staysInSight = false);
    QRectF band() const;
    bool isKeptReady(int index) const;
    /// Nearest first.
    QList<int> unpreparedNeighbours() const;
    void prepareOneByOne(QList<int> indexes);
    void finishPreparing();

    GridRoles& grid_;
    /// The cells that the data source is making right now: it may call back into the grid.
    QSet<int> beingMade_;
    Timer preparing_;
};
