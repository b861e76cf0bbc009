#pragma once

#include "store/list/BookRows.h"
#include "ui/lists/TableViewCell.h"

class RemoteImageView;
class StrikeThroughLabel;

/// One item in a list of the store: cover, title, kind and author, two lines about it, and a button.
class BooksCell : public TableViewCell {
public:
    static constexpr double kHeight = 88;

    BooksCell();

    /// Fills everything; the button calls `onAction`, whatever it reads.
    void showRow(const BookRow& row, std::function<void()> onAction);

    RemoteImageView* const imageVw;
    ImageView* const verifiedImageView;
    Label* const mainLabel;
    Label* const categoryLabel;
    Label* const authorLabel;
    Label* const thirdIndicator;
    Button* const btnAction;
    /// Hidden, with its coin, while it has no text.
    StrikeThroughLabel* const ogPriceLabel;

    void showMoneyImage();
    void hideMoneyImage();

protected:
    void layoutSubviews() override;
    QString shownText() const override;

private:
    ImageView* const ogPriceImage_;
};
