/*
 * Gives the default reuse answer here, where GridView's full type is known.
 */
#include "grid/GridViewProtocol.h"

#include "grid/GridView.h"

bool GridViewProtocol::gridViewCanReuseThisCell(GridView& grid, GridViewCell& cell)
{
    return grid.reuseCountForIdentifiy(cell.identifiy) < gridViewMaxReuseCountForIdentifiy(grid, cell.identifiy);
}
