#pragma once

#include "store/shelf/BSGridView.h"

class BSBookCell;

/// The grid of the store's tab.
class BSShelfView : public BSGridView {
public:
    using BSGridView::BSGridView;

    /// Null when that tile is out of sight, or is no item's.
    BSBookCell* cellWithTag(int index) const;
    void updateProgress(double progress, int index);
};
