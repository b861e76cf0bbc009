#pragma once

#include "ui/lists/TableViewCell.h"

class Button;
class Spinner;

/// The row after a list's entries: the ring while more is coming, one blue line that retries when it did not come, or
/// a word on why there are none.
class ListEndCell : public TableViewCell {
public:
    static constexpr double kHeight = Metric::row;
    static constexpr double kEmptyHeight = 120;

    ListEndCell();

    void showWaiting();
    void showFailure(std::function<void()> retry);
    void showEmpty(const QString& sentence);

protected:
    void layoutSubviews() override;
    void itemChange(ItemChange change, const ItemChangeData& data) override;

private:
    void turnRing();

    bool waiting_ = false;
    Spinner* ring_;
    Button* retry_;
    Label* sentence_;
};
