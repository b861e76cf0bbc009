/*
 * Sets up and tears down the scroll view that feeds a grid's parts, finds the delegate and the
 * cell count for them, and lets a gesture begin only if no cell is being dragged and the delegate
 * agrees.
 */
#include "grid/GridRoles.h"

GridRoles::GridRoles(GridView& view)
    : view(view), scroll(*view.add<ScrollViewForGridView_3_0>(static_cast<ScrollViewForGridViewProtocol&>(*this)))
{
    scroll.setScrollDelegate(&pager);
}

GridRoles::~GridRoles()
{
    // It calls the roles, so it must not outlive them as the grid's other subviews do.
    scroll.setScrollDelegate(nullptr);
    delete &scroll;
}

GridViewProtocol& GridRoles::delegate() const
{
    // Shared by every grid that has no delegate, so it must stay without state.
    static GridViewProtocol defaults;
    return view.gridViewDelegate ? *view.gridViewDelegate : defaults;
}

int GridRoles::countCells() const
{
    // A missing data source and a negative count both give 0.
    return view.dataSource ? std::max(0, view.dataSource->numberOfCellsInGridView(view)) : 0;
}

void GridRoles::scrollViewLongGesture(const Touch& touch, Gesture::Phase phase)
{
    touches.longPress(touch.position, phase);
}

bool GridRoles::scrollViewShouldBegin(const Gesture& gesture, const Gesture* longPress)
{
    if (touches.isDragging())
        return false;
    if (longPress && !delegate().gridViewShouldRecognizeSimultaneously(view, *longPress, gesture))
        return false;
    return delegate().gridViewShouldBeginTurn(view);
}
