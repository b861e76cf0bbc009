#pragma once

#include "ui/view/Gesture.h"

#include <QRectF>

class GridRoles;

/// Turns touches on a grid into clicks and long presses on its cells, and carries a cell that is dragged.
class GridTouches {
public:
    explicit GridTouches(GridRoles& grid) : grid_(grid) {}

    void touch(QPointF point, Gesture::Phase phase);
    void doubleTap(const Gesture& gesture);
    void longPress(QPointF point, Gesture::Phase phase);

    /// The cell under a long press, or -1. It is never recycled.
    int heldIndex() const { return hold_ ? touchedIndex_ : -1; }
    bool isDragging() const { return hold_ && hold_->dragged; }
    /// Where the cell of `index` is, among the cells, if the finger carries it.
    std::optional<QPointF> draggedCenter(int index) const;
    QPointF pt() const { return pt_; }

    /// `newIndex` answers -1 for a cell that has gone.
    void renumber(const std::function<int(int)>& newIndex);
    /// The touched cell is no more.
    void letGo();

private:
    struct Hold {
        QPointF finger;
        QPointF fingerToCenter;
        bool dragged = false;
        /// Right after it was carried to another page: the place over which it arrived. It changes neither page nor
        /// place before it has left that one, or has waited.
        std::optional<int> arrivedOver;
        bool changingPage = false;
    };

    int indexAt(QPointF pointInWindow) const;
    void pickUp(QPointF point);
    void followFinger();
    void findPlace();
    /// 1 or -1 near an edge that has a page behind it; otherwise 0.
    int edgeUnder(const QRectF& cell) const;
    void carryToPage(int page);
    void drop(QPointF point);

    GridRoles& grid_;
    int touchedIndex_ = -1;
    bool mayClick_ = false;
    std::optional<Hold> hold_;
    QPointF pt_;
    Timer pageChange_;
};
