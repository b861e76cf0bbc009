/*
 * Turns a suggestion row into an offer to search for a term: fixed title, the term in the detail,
 * and an icon in front.
 */
#include "query/KLWikiCell.h"

#include "ui/controls/ImageView.h"

namespace {

constexpr double kIconSize = 18;

} // namespace

KLWikiCell::KLWikiCell()
    : icon_(contentView()->add<ImageView>(Picture::icon("book_circle", kIconSize, Color::secondary)))
{
}

void KLWikiCell::showTerm(const QString& term)
{
    setTexts("百科搜索", Type::row, Color::danger,
             QString("使用在线百科搜索“%1”").arg(term.left(kLongestText).simplified()));
}

void KLWikiCell::layoutSubviews()
{
    KLSuggestCell::layoutSubviews();
    icon_->setFrame(kSideMargin, 0, kIconSize, height());
}

double KLWikiCell::textLeft() const
{
    // 13 + 18 + 5 = 36, which leaves room for the icon placed in `layoutSubviews`.
    return kSideMargin + kIconSize + 5;
}
