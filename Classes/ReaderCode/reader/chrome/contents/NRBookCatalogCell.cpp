#include "readerchrome/contents/NRBookCatalogCell.h"

#include "readerchrome/skin/NRFontManager.h"
#include "readerchrome/skin/NRSkinManager.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"

namespace {

constexpr double kTitleWidth = 210;
constexpr double kPageWidth = 65;
constexpr double kIndent = 20;
/// Any deeper, and no room would be left for the title.
constexpr int kDeepestIndent = 6;
constexpr double kLine = 20;

TextStyle titleStyle()
{
    return NRFontManager::sharedManager().inCurrentFace(Type::value.withLineHeight(kLine));
}

/// A page file that the book's table of contents does not name has no title.
QString orUntitled(const QString& title)
{
    return title.trimmed().isEmpty() ? "无标题" : title;
}

Label* addFigure(View& content)
{
    auto* label = content.add<Label>(QString(), Type::detail);
    label->setAlignment(Qt::AlignRight);
    return label;
}

} // namespace

NRBookCatalogCell::NRBookCatalogCell()
    : SkinnedCell("imageKdncpXuxianLine"), title_(contentView()->add<Label>()), page_(addFigure(*contentView()))
{
    title_->setNumberOfLines(0);
}

void NRBookCatalogCell::show(const Section& section, int page, bool isBeingRead)
{
    applySkin();
    const int depth = section.type >= Section::kTopLevel ? section.type - Section::kTopLevel : section.type;
    indent_ = kIndent * std::clamp(depth, 0, kDeepestIndent);
    title_->setText(orUntitled(section.title));
    title_->setStyle(titleStyle());
    title_->setTextColor(skinColor(isBeingRead ? "colorKdbkCategoryCellTitleReading" : "colorKdbkCategoryCellTitle"));
    page_->setText(QString::number(page + 1));
    page_->setTextColor(skinColor("colorKdbkPageNumberText"));
    setNeedsLayout();
}

void NRBookCatalogCell::layoutSubviews()
{
    SkinnedCell::layoutSubviews();
    title_->setFrame(kMargin + indent_, 5, kTitleWidth - indent_, height() - 10);
    page_->setFrame(width() - kMargin - kPageWidth, 0, kPageWidth, height());
}

NRBookmarkCell::NRBookmarkCell()
    : SkinnedCell("imageKdncpXuxianLine"), title_(contentView()->add<Label>()), page_(addFigure(*contentView())),
      time_(addFigure(*contentView())), icon_(contentView()->add<ImageView>())
{
}

void NRBookmarkCell::show(const Bookmark& bookmark, int page)
{
    applySkin();
    title_->setText(orUntitled(bookmark.title));
    title_->setStyle(titleStyle());
    page_->setText(QString("%1页").arg(page + 1));
    for (Label* label : {title_, page_})
        label->setTextColor(skinColor("colorKdbkCategoryCellTitle"));
    time_->setText(bookmark.timeString);
    time_->setTextColor(skinColor("colorKdbkCategoryCellDetail"));
    icon_->setPicture(skinImage("imageKdbkBookmarkIcon"));
}

void NRBookmarkCell::layoutSubviews()
{
    SkinnedCell::layoutSubviews();
    const double right = width() - 2 * kMargin;
    title_->setFrame(kMargin, 15, 190, kLine);
    page_->setFrame(right - kPageWidth, 15, kPageWidth, kLine);
    time_->setFrame(kMargin, 41, right - kMargin, kLine);
    icon_->setFrame({QPointF(right + 5, 16), icon_->picture().size()});
}
