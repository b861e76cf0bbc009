#pragma once

#include "query/KLSuggestCell.h"

/// The row that offers the encyclopedia search, among the suggestions and in the history.
class KLWikiCell : public KLSuggestCell {
public:
    KLWikiCell();

    void showTerm(const QString& term);

protected:
    void layoutSubviews() override;
    double textLeft() const override;

private:
    ImageView* icon_;
};
