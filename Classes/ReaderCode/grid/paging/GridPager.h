#pragma once

#include "grid/GridViewProtocol.h"
#include "grid/paging/DragIntent.h"
#include "ui/lists/ScrollView.h"

class GridRoles;

/// Keeps a grid's current page: follows the scroll view, moves it for code and for swipes, and tells the delegate.
class GridPager : public ScrollViewDelegate {
public:
    explicit GridPager(GridRoles& grid) : grid_(grid) {}

    int curPage() const { return curPage_; }
    /// The last change of page led towards the first.
    bool goesBack() const { return goesBack_; }

    void setPage(int page, bool animated);
    /// Moves and places the cells, and does no more.
    void jumpTo(int page);
    void swipe(GridViewProtocol::Swipe direction);

    bool isAnimation() const;
    void finishAnimation();
    /// The same without a word to the delegate, for a reload that reports its own end.
    void abandonAnimation();
    /// Prepares the neighbours and the page's picture, and tells the delegate.
    void comeToRest(std::chrono::milliseconds pauseBeforePreparing = {});
    void neighboursArePrepared() { awaitsNeighbours_ = false; }

    /// Gives the scroll view its frame and the layout's size, and keeps the current page there. Places no cells.
    void adoptLayout(const QRectF& frame);
    /// Reports the current page, though it has not changed.
    void confirmPage();

private:
    void scrollViewWillBeginDragging(ScrollView&) override;
    void scrollViewDidScroll(ScrollView&) override;
    void scrollViewDidEndDragging(ScrollView&, bool willDecelerate) override;
    void scrollViewDidEndDecelerating(ScrollView&) override { comeToRest(); }
    void scrollViewDidEndScrollingAnimation(ScrollView&) override;

    bool hasPages() const;
    void slideTo(int page);
    bool stopMoving();
    void moveQuietly(const std::function<void()>& move);
    void notePage(int page);

    GridRoles& grid_;
    int curPage_ = 0;
    bool goesBack_ = false;
    /// The grid is moving the scroll view itself.
    bool dontScroll_ = false;
    bool awaitsNeighbours_ = false;
    /// Where the scroll view's own animation is going.
    std::optional<int> glidingTo_;

    struct Drag {
        int page;
        DragIntent intent;
    };
    std::optional<Drag> drag_;
};
