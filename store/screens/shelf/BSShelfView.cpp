/*
 * Finds a book cell by index and passes progress to it, skipping cells that are absent.
 */
#include "store/shelf/BSShelfView.h"

#include "store/shelf/BSBookCell.h"

BSBookCell* BSShelfView::cellWithTag(int index) const
{
    return dynamic_cast<BSBookCell*>(cellAt(index));
}

void BSShelfView::updateProgress(double progress, int index)
{
    if (BSBookCell* cell = cellWithTag(index))
        cell->setProgress(progress);
}
