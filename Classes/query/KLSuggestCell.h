#pragma once

#include "ui/lists/TableViewCell.h"

/// A row of the suggestion and history list: a word with the start of its definition.
class KLSuggestCell : public TableViewCell {
public:
    /// Text is shaped before it is cut, however long it is.
    static constexpr int kLongestText = 120;

    KLSuggestCell();

    /// Makes ready every font that a row may use.
    static void warmUp();

    /// A word of the wordbook gets a blue corner.
    void showWord(const QString& word, const QString& definition, bool isExactMatch);

    QString accessibleValue() const override;

protected:
    static constexpr double kSideMargin = 13;

    void setTexts(const QString& title, TextStyle style, QColor color, const QString& detail);
    virtual double textLeft() const { return kSideMargin; }
    void layoutSubviews() override;
    QString shownText() const override;

private:
    ImageView* wordbookMark_;
    Label* title_;
    Label* detail_;
};

/// A short definition on one line, cut to more than any row can show.
QString definitionOnOneLine(const QString& definition);
