#pragma once

#include "ui/lists/TableView.h"
#include "ui/screens/DismissibleView.h"

/// The dark list that drops from a bar. It covers the view that it is added to, and hides at a tap beside the list or
/// at Escape. Hidden at first.
class KLDropDown : public DismissibleView, private TableViewDelegate {
public:
    /// `popFrame` is where the list stands; more items than fit there scroll.
    KLDropDown(const QRectF& popFrame, const QStringList& items);

    /// What shows all of `items`.
    static QSizeF sizeFor(const QStringList& items);

    /// The list is hiding by now, and the item has become the chosen one.
    std::function<void(int index)> onSelect;
    /// It begins to hide, for whatever reason.
    std::function<void()> onHide;

    void setPopFrame(const QRectF& popFrame);
    void setItems(const QStringList& items);
    /// The row in red with a dot; -1 for none.
    int lastSelectdIndex() const { return chosen_; }
    void setLastSelectdIndex(int index);

    bool isOpen() const { return open_; }
    void show();
    void hide();
    void toggle() { open_ ? hide() : show(); }

    void dismiss() override { hide(); }

private:
    int numberOfRows(TableView&, int) override { return static_cast<int>(items_.size()); }
    TableViewCell* cellForRow(TableView& table, IndexPath path) override;
    void didSelectRow(TableView&, IndexPath path) override;

    View* panel_;
    TableView* list_;
    QRectF popFrame_;
    QStringList items_;
    int chosen_ = -1;
    bool open_ = false;
};
