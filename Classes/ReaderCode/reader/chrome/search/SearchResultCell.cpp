#include "readerchrome/search/SearchResultCell.h"

#include "readerchrome/skin/NRSkinManager.h"
#include "readerchrome/util/ViewUtil.h"
#include "ui/controls/Label.h"

SearchResultCell::SearchResultCell()
    : SkinnedCell("imageKdbkCategoryCellBottomLine"), result_(contentView()->add<Label>(QString(), Type::meaning))
{
    result_->setNumberOfLines(2);
}

void SearchResultCell::show(const BookSearchResult& hit)
{
    applySkin();
    // The line ends of a page's source are blanks on the page.
    result_->setText(("..." + hit.beforeString + hit.keyWord + hit.afterString + "...").simplified());
    result_->setTextColor(skinColor("colorKdbkCategoryCellTitle"));
    ViewUtil::updateFontOfView(result_);
}

void SearchResultCell::layoutSubviews()
{
    SkinnedCell::layoutSubviews();
    result_->setFrame(bounds().adjusted(kMargin, 0, -kMargin, 0));
}
