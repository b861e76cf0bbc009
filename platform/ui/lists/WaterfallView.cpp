#include "ui/lists/WaterfallView.h"

#include "ui/controls/Control.h"

WaterfallView::WaterfallView(WaterfallViewDelegate* delegate, int columns)
    : delegate_(delegate), pool_(content()), columns_(std::max(1, columns))
{
    setAccessibleRole(QAccessible::List);
    setScrollDelegate(delegate);
}

void WaterfallView::setHeaderView(View* header)
{
    if (header_)
        header_->removeFromSuperview();
    header_ = header;
    if (header)
        content()->addSubview(header);
}

void WaterfallView::reloadData()
{
    // From the last to the first, so that each place gets its former cell again.
    for (auto entry = shown_.rbegin(); entry != shown_.rend(); ++entry)
        pool_.putBack(entry->second);
    shown_.clear();

    places_.clear();
    for (auto& column : columns_)
        column.clear();
    std::vector<double> bottoms(columns_.size(), header_ ? header_->frame().height() : 0);
    const int count = delegate_->numberOfCells(*this);
    for (int index = 0; index < count; ++index) {
        const auto column = static_cast<int>(std::ranges::min_element(bottoms) - bottoms.begin());
        places_.push_back({column, bottoms[column], delegate_->heightForCell(*this, index)});
        bottoms[column] += places_.back().height;
        columns_[column].push_back(index);
    }
    setNeedsLayout();
    setContentSize({0, std::ranges::max(bottoms)});
}

QRectF WaterfallView::rectForCell(int index) const
{
    if (index < 0 || index >= numberOfCells())
        return {};
    const Place& place = places_[index];
    const double columnWidth = std::floor(width() / columns_.size());
    const double top = Metric::snapped(place.top);
    return {place.column * columnWidth, top, columnWidth, Metric::snapped(place.top + place.height) - top};
}

Control* WaterfallView::cellAt(int index) const
{
    const auto found = shown_.find(index);
    return found == shown_.end() ? nullptr : found->second;
}

std::vector<int> WaterfallView::cellsInSight() const
{
    const QRectF sight = visibleRect();
    std::vector<int> indexes;
    for (const auto& column : columns_) {
        auto index = std::ranges::partition_point(
            column, [&](int candidate) { return places_[candidate].top + places_[candidate].height <= sight.top(); });
        // One beyond the lower edge, for Tab to go on to.
        for (bool beyond = false; index != column.end() && !beyond; ++index) {
            indexes.push_back(*index);
            beyond = places_[*index].top >= sight.bottom();
        }
    }
    std::ranges::sort(indexes);
    return indexes;
}

void WaterfallView::layoutSubviews()
{
    const std::vector<int> wanted = cellsInSight();
    std::erase_if(shown_, [&](const auto& entry) {
        const bool gone = !std::ranges::binary_search(wanted, entry.first);
        if (gone)
            pool_.putBack(entry.second);
        return gone;
    });

    View* above = header_;
    for (const int index : wanted) {
        Control*& cell = shown_[index];
        if (!cell) {
            cell = delegate_->cellAt(*this, index);
            cell->onTap = [this, index] { delegate_->didSelectCell(*this, index); };
            cell->setHidden(false);
        }
        const QRectF rect = rectForCell(index);
        cell->setPosition(rect.topLeft());
        cell->setSize(rect.size());
        if (above)
            cell->stackAfter(above);
        above = cell;
    }
}
