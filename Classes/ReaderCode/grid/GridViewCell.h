#pragma once

#include "ui/view/View.h"

/// What a GridView shows for one index. The grid owns it from the moment that the data source hands it out.
///
/// A view that has another owner may be laid into a cell: it loses its place with the cell, and nothing else.
class GridViewCell : public View {
public:
    explicit GridViewCell(const QString& identifiy = {}) : identifiy(identifiy) {}

    /// Names the queue in which the cell waits to be used again.
    const QString identifiy;
    /// The index whose content it carries; -1 once that is stale.
    int indexNumber = -1;
    /// The data source has laid the content out for this index.
    bool completed = false;
};
