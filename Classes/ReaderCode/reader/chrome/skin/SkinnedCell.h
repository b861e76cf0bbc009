#pragma once

#include "ui/lists/TableViewCell.h"

/// A row of the reader's lists: clear, with the skin's line below it and the skin's picture behind it while pressed.
class SkinnedCell : public TableViewCell {
public:
    /// Texts start and end where those of the book's pages do.
    static constexpr double kMargin = 20;

    void setHighlighted(bool highlighted) override;

protected:
    explicit SkinnedCell(QString lineCodeName);

    /// Whenever the cell is filled: it may have waited through a change of skin.
    void applySkin();
    void layoutSubviews() override;

private:
    const QString lineCodeName_;
    ImageView* pressed_;
    ImageView* line_;
};
