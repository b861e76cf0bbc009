#pragma once

#include "ui/lists/WaterfallView.h"

class BSGridView;

class BSGridViewDataSources {
public:
    virtual ~BSGridViewDataSources() = default;
    virtual int numberOfitemsInGridView(BSGridView&) = 0;
    /// One from `dequeue`.
    virtual Control* girdView(BSGridView&, int index) = 0;
};

class BSGridViewViewDelegate {
public:
    virtual ~BSGridViewViewDelegate() = default;
    virtual void didSelectItemAtIndex(int index) = 0;
    virtual void didDeleteItemAtIndex(int index) = 0;
    virtual void detectLongPress(BSGridView&) = 0;
};

/// Tiles in three columns, of which only those in sight exist.
class BSGridView : private WaterfallViewDelegate, public WaterfallView {
public:
    /// A tile's place, which holds half of the gap to each neighbour.
    static constexpr QSizeF kTile{104, 128};

    BSGridView(BSGridViewDataSources* datasource, BSGridViewViewDelegate* delegate);

    /// Asks the data source anew.
    void layoutCells() { reloadData(); }

    using WaterfallView::cellAt;
    using WaterfallView::numberOfCells;

private:
    int numberOfCells(WaterfallView&) override { return datasource_->numberOfitemsInGridView(*this); }
    double heightForCell(WaterfallView&, int) override { return kTile.height(); }
    Control* cellAt(WaterfallView&, int index) override;
    void didSelectCell(WaterfallView&, int index) override { delegate_->didSelectItemAtIndex(index); }

    BSGridViewDataSources* datasource_;
    BSGridViewViewDelegate* delegate_;
};
