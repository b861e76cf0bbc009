#include "result/KLWikiCell.h"

#include "ui/ImageView.h"

namespace {

constexpr double iconSize = 18;

} // namespace

KLWikiCell::KLWikiCell()
    : icon_(contentView()->add<ImageView>(Picture::icon("book_circle", iconSize, Color::secondary)))
{
}

void KLWikiCell::showTerm(const QString& term)
{
    setTexts("百科搜索", Type::row, Color::danger,
             QString("使用在线百科搜索“%1”").arg(term.left(longestText).simplified()));
}

void KLWikiCell::layoutSubviews()
{
    KLSuggestCell::layoutSubviews();
    icon_->setFrame(sideMargin, 0, iconSize, height());
}

double KLWikiCell::textLeft() const
{
    return sideMargin + iconSize + 5;
}
