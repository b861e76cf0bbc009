#pragma once

#include "ui/TableViewCell.h"

/// A row of the suggestion and history list: a word with the start of its definition, or the encyclopedia search.
class KLSuggestCell : public TableViewCell {
public:
    KLSuggestCell();

    /// A word of the wordbook gets a blue corner.
    void showWord(const QString& word, const QString& definition, bool isExactMatch);
    void showWikiSearch(const QString& term);

    QString accessibleValue() const override;

protected:
    void layoutSubviews() override;
    QString shownText() const override;

private:
    ImageView* wordbookMark_;
    ImageView* wikiIcon_;
    Label* title_;
    Label* detail_;
};

/// A short definition on one line, cut to more than any row can show.
QString definitionOnOneLine(const QString& definition);
