#pragma once

#include "grid/GridViewCell.h"

#include <QImage>

class GridView;

class GridViewDataSourceProtocol {
public:
    virtual ~GridViewDataSourceProtocol() = default;

    virtual int numberOfCellsInGridView(GridView&) = 0;
    /// A new cell or a dequeued one. Null leaves the index empty for now.
    virtual GridViewCell* gridViewCellAtIndex(GridView&, int index) = 0;
    /// Once for every cell that was handed out, when it has its size.
    virtual void gridViewLayoutCell(GridView&, GridViewCell&, int index) {}
};

/// The questions and notices of a GridView. Points are in the window.
class GridViewProtocol {
public:
    enum class Side { Left, Right, Top, Bottom };
    /// Where the finger went. In a vertical grid Left is up and Right is down.
    enum class Swipe { Right = 1, Left = 2 };

    virtual ~GridViewProtocol() = default;

    // ---- Layout

    virtual int rowCountInGridView(GridView&) { return 1; }
    virtual int colCountInGridView(GridView&) { return 1; }
    /// A cell's width divided by the gap beside it. Sizes are cut to whole points, so the default leaves a single cell
    /// one point short of its page; 1e8 fills it.
    virtual float plotratioXInGridView(GridView&) { return 100000; }
    virtual float plotratioYInGridView(GridView&) { return 1000000; }

    /// A view that stands still beside the pages, and how thick it is.
    virtual View* sideViewInGridView(GridView&, Side) { return nullptr; }
    virtual double thicknessOfSideViewInGridView(GridView&, Side) { return 0; }
    /// Which of the two sides that meet at a corner fills it. Any other answer means the top or the bottom.
    virtual Side viewToFillCornerInGridView(GridView&, Qt::Corner) { return Side::Top; }

    /// Asked only of a grid with `customLayout`.
    virtual QRectF rectAtIndex(GridView&, int index) { return {}; }
    virtual QSizeF contentSize(GridView&, QSizeF pageSize) { return {0, 0}; }
    virtual bool needCacheAtIndex(GridView&, int index) { return true; }

    // ---- Reuse

    /// Unless overridden: while the cell's queue is shorter than its maximum.
    virtual bool gridViewCanReuseThisCell(GridView&, GridViewCell&);
    virtual int gridViewMaxReuseCountForIdentifiy(GridView&, const QString& identifiy) { return 4; }

    // ---- Pages

    /// The current page has changed, or has been confirmed by a reload. A drawn turn changes it as the page lifts, and
    /// changes it back if the page falls back.
    virtual void gridViewPageScrolledFrom(GridView&, int oldPage, int newPage) {}
    virtual void gridViewChangePageCount(GridView&, int oldCount, int newCount) {}
    /// The pages have come to rest: once for every slide, turn and reload.
    virtual void animationFinished(GridView&) {}
    /// Only with `FlipPageModel::ReportedSwipes`.
    virtual void gridViewSwipe(GridView&, Swipe) {}
    /// Asked when a touch is about to count as a swipe or to lift a page; false while it selects text, say.
    virtual bool gridViewShouldBeginTurn(GridView&) { return true; }

    /// Asks for a picture of the current page, upright; the answer may come at any time. A null picture means "the page
    /// is drawn now: picture `pageView` yourself". An answer that is no longer wanted is dropped, and a turn waits only
    /// three seconds for one.
    virtual void snapshotGridView(GridView&, std::function<void(QImage)> answer) { answer({}); }

    // ---- Pulling beyond the first or the last page

    virtual void movePageOverBeginOnGridView(GridView&) {}
    virtual void startMovePageOverBeginOnGridView(GridView&) {}
    virtual void movePageOverBeginOnGridViewWithDistance(GridView&, double distance) {}
    virtual void endMovePageOverBeginOnGridView(GridView&) {}
    virtual void movePageOverEndOnGridView(GridView&) {}
    virtual void startMovePageOverEndOnGridView(GridView&) {}
    virtual void movePageOverEndOnGridViewWithDistance(GridView&, double distance) {}
    virtual void endMovePageOverEndOnGridView(GridView&) {}

    // ---- Touches that no view inside a cell takes. The index is -1 beside the cells.

    virtual bool gridViewSupportTouchAtIndex(GridView&, int index) { return true; }
    virtual void gridViewTouchDownCellAtIndex(GridView&, int index, QPointF) {}
    virtual void gridViewTouchEndedCellAtIndex(GridView&, int index) {}
    virtual void gridViewTouchCancelCellAtIndex(GridView&, int index) {}
    virtual void gridViewDidClickCellAtIndex(GridView&, int index) {}
    /// A double tap.
    virtual void gridViewTapGestuse(GridView&, const Gesture&, int index) {}

    virtual bool gridViewSupportLongPressAtIndex(GridView&, int index) { return true; }
    virtual void gridViewLongPressBeginAtIndex(GridView&, int index, QPointF) {}
    virtual void gridViewLongPressChangedAtIndex(GridView&, int index, QPointF) {}
    virtual void gridViewLongPressEndAtIndex(GridView&, int index, QPointF) {}
    /// Whether a touch that has become a long press may go on to scroll or to lift the page.
    virtual bool gridViewShouldRecognizeSimultaneously(GridView&, const Gesture& longPress, const Gesture& pan)
    {
        return false;
    }

    virtual bool gridViewSupportDraggingAtIndex(GridView&, int index) { return true; }
    virtual bool gridViewShouldCellMoveFromIndex(GridView&, int from, int to) { return true; }
    /// A dragged cell has taken another place: the data must follow.
    virtual void gridViewCellMoveFromIndex(GridView&, int from, int to) {}
};
