#pragma once

#include "database/KLDictHistory.h"
#include "ui/lists/TableView.h"

class StateView;

/// The texts that were translated, newest first. A swipe deletes one.
class TransHistoryView : public TableView, private TableViewDelegate {
public:
    TransHistoryView();

    std::function<void(const TransHistoryItem&)> onSelect;
    std::function<void()> onBeginDragging;

    /// Reads the history again, in the background.
    void refresh();

private:
    int numberOfRows(TableView&, int) override { return int(items_.size()); }
    double heightForRow(TableView&, IndexPath) override { return 48; }
    TableViewCell* cellForRow(TableView&, IndexPath path) override;
    void didSelectRow(TableView&, IndexPath path) override { onSelect(items_[path.row]); }
    bool canDeleteRow(TableView&, IndexPath) override { return true; }
    void commitDelete(TableView&, IndexPath path) override;
    void scrollViewWillBeginDragging(ScrollView&) override { onBeginDragging(); }

    StateView* empty_;
    std::vector<TransHistoryItem> items_;
};
