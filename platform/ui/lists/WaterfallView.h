#pragma once

#include "ui/lists/ReusePool.h"
#include "ui/lists/ScrollView.h"

#include <QPointer>

#include <map>

class Control;
class WaterfallView;

class WaterfallViewDelegate : public ScrollViewDelegate {
public:
    virtual int numberOfCells(WaterfallView&) = 0;
    virtual double heightForCell(WaterfallView&, int index) = 0;
    /// One from `WaterfallView::dequeue`.
    virtual Control* cellAt(WaterfallView&, int index) = 0;
    virtual void didSelectCell(WaterfallView&, int index) {}
};

/// Columns of cells without gaps under a header. Each cell goes under the column that is shortest so far.
class WaterfallView : public ScrollView {
public:
    WaterfallView(WaterfallViewDelegate* delegate, int columns);

    template <class Cell, class... Arguments>
    Cell* dequeue(Arguments&&... arguments)
    {
        return pool_.take<Cell>({}, std::forward<Arguments>(arguments)...);
    }

    /// At the height that it has at each reload.
    void setHeaderView(View* header);
    void reloadData();

    int numberOfCells() const { return static_cast<int>(places_.size()); }
    /// In the content.
    QRectF rectForCell(int index) const;
    /// Null when it is out of sight.
    Control* cellAt(int index) const;

protected:
    void layoutSubviews() override;
    void didScroll() override { setNeedsLayout(); }

private:
    struct Place {
        int column = 0;
        double top = 0;
        double height = 0;
    };

    std::vector<int> cellsInSight() const;

    WaterfallViewDelegate* delegate_;
    ReusePool pool_;
    View* header_ = nullptr;
    std::vector<Place> places_;
    /// The indexes in each column, from the top.
    std::vector<std::vector<int>> columns_;
    std::map<int, Control*> shown_;
};
