#pragma once

#include "ui/controls/Control.h"

class Label;

/// The strip above the wordbook's list that says how many words are due. A tap starts the review.
class ReviewTipBar : public Control {
public:
    ReviewTipBar();

    void setCount(qsizetype dueWords);

protected:
    void stateChanged() override;
    QString shownText() const override;
    /// It must not take touches from the search field below it.
    bool pointInside(QPointF point) const override { return bounds().contains(point); }

private:
    Label* label_;
};
