#pragma once

#include "storecore/model/BSResponseObject.h"
#include "ui/lists/ScrollView.h"
#include "ui/lists/TableViewCell.h"

class Button;
class Spinner;

/// One category: its name, and under it a strip of its items that grows as it is scrolled.
class BSCategoryCell : public TableViewCell, private ScrollViewDelegate {
public:
    static constexpr double kHeight = 200;

    BSCategoryCell(QString id, QString name);

    const QString cateId;
    const QString title;

    /// To be answered by `appendBooks` or `showFailure`; the row does not ask again before that.
    std::function<void()> onMoreWanted;
    std::function<void(const BSMsgLibInfo&)> onItemPressed;

    /// The items that are shown.
    int count() const { return int(idMap_.size()); }
    /// Asks for more if the end of the strip is in sight, as it is in a new row.
    void askIfNeeded();
    /// An item is shown only once, and a page without anything new is the last.
    void appendBooks(const QList<BSMsgLibInfo>& books, bool isLastPage);
    /// The slot after the items offers to try again.
    void showFailure();

private:
    enum class State { MoreToCome, Loading, Failed, Complete };

    void setState(State state);
    void addSlot(const BSMsgLibInfo& book);

    void scrollViewDidScroll(ScrollView&) override { askIfNeeded(); }
    void scrollViewWillBeginDragging(ScrollView&) override;

    ScrollView* scrollView_;
    Spinner* ring_;
    Button* retry_;
    QSet<QString> idMap_;
    State state_ = State::MoreToCome;
};
