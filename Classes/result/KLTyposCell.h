#pragma once

#include "lookup/KLDictWord.h"
#include "ui/lists/TableViewCell.h"

/// The card of spelling candidates.
class KLTyposCell : public TableViewCell {
public:
    static inline const QString kTitle = QStringLiteral("您要查找的是不是");

    KLTyposCell();

    std::function<void(const QString& word)> onWord;

    void setTypos(const std::vector<KLDictWord>& typos);
    double rowHeight() const { return card_->frame().bottom() + Metric::cardMargin; }

private:
    View* addRow(const KLDictWord& typo, double top);

    View* card_;
    QList<View*> rows_;
};
