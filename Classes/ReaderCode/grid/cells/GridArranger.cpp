/*
 * Divides a grid's area between the side views that the delegate supplies and the scroll view with
 * the pages, then builds the GridLayout from the delegate's answers. A full pass goes from side
 * thicknesses and corners to the page size, and from there to rows and columns or to custom
 * frames. The layout is stored in the grid before the pager adopts it, because the pager reads it
 * there.
 */
#include "grid/cells/GridArranger.h"

#include "grid/GridRoles.h"

#include <cmath>

using Side = GridViewProtocol::Side;

void GridArranger::replaceSideViews()
{
    for (const Side side : {Side::Top, Side::Bottom, Side::Left, Side::Right}) {
        View* view = grid_.delegate().sideViewInGridView(grid_.view, side);
        // The slot takes the new view first. A view that is handed over again stays as it is; one
        // that is replaced is disposed of only while it is still a child of this grid.
        const QPointer former = std::exchange(sideViews_[int(side)], view);
        if (former && former != view)
            former->parent() == &grid_.view ? former->dispose() : former->removeFromSuperview();
        if (view)
            grid_.view.addSubview(view);
    }
}

QMarginsF GridArranger::placeSideViews()
{
    const auto thickness = [this](Side side) {
        return sideViews_[int(side)] ? grid_.delegate().thicknessOfSideViewInGridView(grid_.view, side) : 0;
    };
    const QMarginsF sides(thickness(Side::Left), thickness(Side::Top), thickness(Side::Right), thickness(Side::Bottom));
    const auto fills = [this](Side side, Qt::Corner corner) {
        return grid_.delegate().viewToFillCornerInGridView(grid_.view, corner) == side;
    };
    const bool leftAbove = fills(Side::Left, Qt::TopLeftCorner);
    const bool leftBelow = fills(Side::Left, Qt::BottomLeftCorner);
    const bool rightAbove = fills(Side::Right, Qt::TopRightCorner);
    const bool rightBelow = fills(Side::Right, Qt::BottomRightCorner);

    const QRectF whole(QPointF(), expectSize);
    const QRectF inner = whole - sides;
    const auto place = [&](Side side, const QMarginsF& roomAround) {
        if (View* view = sideViews_[int(side)])
            view->setFrame(whole - roomAround);
    };
    // The side that fills a corner runs to the edge and its neighbour makes room. With a left side
    // 20 thick, a top left corner given to the left makes the top begin at x 20; otherwise it
    // begins at 0.
    const auto unless = [](bool filled, double room) { return filled ? 0 : room; };
    place(Side::Top,
          {unless(!leftAbove, sides.left()), 0, unless(!rightAbove, sides.right()), whole.height() - sides.top()});
    place(Side::Bottom, {unless(!leftBelow, sides.left()), inner.bottom(), unless(!rightBelow, sides.right()), 0});
    place(Side::Left,
          {0, unless(leftAbove, sides.top()), whole.width() - sides.left(), unless(leftBelow, sides.bottom())});
    place(Side::Right, {inner.right(), unless(rightAbove, sides.top()), 0, unless(rightBelow, sides.bottom())});
    return sides;
}

void GridArranger::arrange()
{
    GridView& view = grid_.view;
    GridViewProtocol& delegate = grid_.delegate();
    if (autoLayout)
        expectSize = view.size();
    const QRectF area = QRectF(QPointF(), expectSize) - placeSideViews() - view.contentInsets;

    // Whole points and never negative: side views larger than the grid leave a page of size 0.
    GridLayout layout{.pageSize = QSizeF(std::trunc(area.width()), std::trunc(area.height())).expandedTo({0, 0}),
                      .horizontal = view.extendsHorizontal(),
                      .margins = centerContentInsets};
    if (view.customLayout) {
        // Asks the delegate at every call, so a copy of this layout gives present frames too, not
        // those of the time it was copied.
        layout.custom = {[this](int index) { return grid_.delegate().rectAtIndex(grid_.view, index); },
                         delegate.contentSize(view, layout.pageSize), view.flipPageModel() <= FlipPageModel::Paging};
    } else {
        layout.rowCount = std::max(1, delegate.rowCountInGridView(view));
        layout.colCount = std::max(1, delegate.colCountInGridView(view));
        if (const float ratio = delegate.plotratioXInGridView(view); ratio > 0)
            layout.plotratioX = ratio;
        if (const float ratio = delegate.plotratioYInGridView(view); ratio > 0)
            layout.plotratioY = ratio;
    }
    layout.numberOfCells = grid_.countCells();
    grid_.layout = layout;

    view.layerContentUnderTLBR ? view.insertSubviewAtBack(&grid_.scroll) : grid_.scroll.bringToFront();
    grid_.pager.adoptLayout({QPointF(std::trunc(area.x()), std::trunc(area.y())), layout.pageSize});
}

void GridArranger::recount(int numberOfCells)
{
    GridLayout& layout = grid_.layout;
    const int pagesBefore = layout.numberOfPages();
    layout.numberOfCells = numberOfCells;
    // Custom pages are counted by content size, not by cells, so this must be renewed before the
    // comparison below.
    if (layout.custom)
        layout.custom->contentSize = grid_.delegate().contentSize(grid_.view, layout.pageSize);
    if (layout.numberOfPages() != pagesBefore)
        grid_.delegate().gridViewChangePageCount(grid_.view, pagesBefore, layout.numberOfPages());
    grid_.pager.adoptLayout(grid_.scroll.frame());
}
