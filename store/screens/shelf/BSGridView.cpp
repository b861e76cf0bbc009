/*
 * Adapts a three-column list to an indexed data source and delegate, which see tile numbers and
 * gestures only.
 */
#include "store/shelf/BSGridView.h"

#include "store/shelf/BSBookCell.h"

BSGridView::BSGridView(BSGridViewDataSources* datasource, BSGridViewViewDelegate* delegate)
    : WaterfallView(this, 3), datasource_(datasource), delegate_(delegate)
{
    auto* press = addGesture<LongPressGesture>([this] { delegate_->detectLongPress(*this); });
    // A long press counts only where the view under the finger takes taps.
    press->shouldReceive = [this](const Touch& touch) {
        const View* touched = hitTest(touch.in(this));
        return touched && touched->takesTaps();
    };
}

Control* BSGridView::cellAt(WaterfallView&, int index)
{
    Control* tile = datasource_->girdView(*this, index);
    // The handler keeps this index, so it must be set again at each layout.
    if (auto* cell = dynamic_cast<BSBookCell*>(tile))
        cell->onDelete = [this, index] { delegate_->didDeleteItemAtIndex(index); };
    return tile;
}
