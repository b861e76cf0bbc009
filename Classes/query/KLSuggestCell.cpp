/*
 * Shows a word and its definition side by side: the word takes the width it needs, the definition
 * what is left. Texts are cut and flattened to one line before they reach the labels. Subclasses
 * supply their own texts through `setTexts` and move the start through `textLeft`.
 */
#include "query/KLSuggestCell.h"

#include "KLWordBookManager/KLWordBook.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"

namespace {

constexpr double kGap = 8;
constexpr double kNarrowestDetail = 24;

} // namespace

QString definitionOnOneLine(const QString& definition)
{
    // The literal text "(null)" counts as no definition.
    if (definition == "(null)")
        return {};
    // Handles both a written backslash with n and a real line break. The cut comes first, so the
    // result can exceed `kLongestText`: a real break grows from one character to two.
    return definition.left(KLSuggestCell::kLongestText).replace("\\n", "  ").replace('\n', "  ");
}

KLSuggestCell::KLSuggestCell()
    : wordbookMark_(contentView()->add<ImageView>(Picture::named("dict_suggest_highlight"))),
      title_(contentView()->add<Label>()), detail_(contentView()->add<Label>(QString(), Type::detail, Color::quiet))
{
    setBackgroundColor(Color::page);
    wordbookMark_->setAccessibleName("已在单词本");
    wordbookMark_->setHidden(true);
}

void KLSuggestCell::warmUp()
{
    // `Type::row` is here for `KLWikiCell`, which sets its title in it.
    for (const TextStyle style : {Type::input, Type::input.bold(), Type::row, Type::detail})
        TextBlock::warmUp(style);
}

void KLSuggestCell::showWord(const QString& word, const QString& definition, bool isExactMatch)
{
    // Set either way at each call, because a reused cell still carries the mark of its last word.
    wordbookMark_->setHidden(!KLWordBook::sharedInstance().hasWord(word));
    setTexts(word.left(kLongestText).simplified(), isExactMatch ? Type::input.bold() : Type::input, Color::text,
             definitionOnOneLine(definition));
}

void KLSuggestCell::setTexts(const QString& title, TextStyle style, QColor color, const QString& detail)
{
    title_->setText(title);
    title_->setStyle(style);
    title_->setTextColor(color);
    detail_->setText(detail);
    setNeedsLayout();
}

QString KLSuggestCell::accessibleValue() const
{
    return detail_->text();
}

QString KLSuggestCell::shownText() const
{
    return title_->text();
}

void KLSuggestCell::layoutSubviews()
{
    TableViewCell::layoutSubviews();
    double left = textLeft();
    const double right = width() - kSideMargin;
    const double titleWidth = std::ceil(measureText(title_->text(), title_->style()).width());
    title_->setFrame(left, 0, std::min(titleWidth, right - left), height());

    // Two points lower, the smaller text stands on the title's baseline.
    left = title_->frame().right() + kGap;
    // With 21 points left after title and gap, the detail is hidden; from 24 on it shows.
    detail_->setHidden(right - left < kNarrowestDetail);
    detail_->setFrame(left, 2, std::max(0.0, right - left), height() - 2);
}
