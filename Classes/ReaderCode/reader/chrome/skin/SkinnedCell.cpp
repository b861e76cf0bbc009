/*
 * Draws a list row's bottom line and its pressed background from skin pictures. The constructor
 * only places empty image views; they show nothing until a subclass calls applySkin() while
 * filling the cell.
 */
#include "readerchrome/skin/SkinnedCell.h"

#include "readerchrome/skin/NRSkinManager.h"
#include "ui/controls/ImageView.h"

SkinnedCell::SkinnedCell(QString lineCodeName)
    : lineCodeName_(std::move(lineCodeName)), pressed_(new ImageView({}, ImageView::Mode::Stretch)),
      line_(contentView()->add<ImageView>(Picture(), ImageView::Mode::Stretch))
{
    setBackgroundColor(Color::clear);
    // The base's own highlight is made invisible, as pressed_ takes its place.
    highlightColor = Color::clear;
    insertSubviewAtBack(pressed_);
    pressed_->setHidden(true);
}

void SkinnedCell::setHighlighted(bool highlighted)
{
    TableViewCell::setHighlighted(highlighted);
    pressed_->setHidden(!highlighted);
}

void SkinnedCell::applySkin()
{
    pressed_->setPicture(skinImage("imageKdbkCategorySelectBackground"));
    line_->setPicture(skinImage(lineCodeName_));
}

void SkinnedCell::layoutSubviews()
{
    TableViewCell::layoutSubviews();
    pressed_->setFrame(bounds());
    // The pressed picture fills the row, but the line is inset on both sides: 335 wide in a row of
    // 375.
    line_->setFrame(kMargin, height() - Metric::hairline(), width() - 2 * kMargin, Metric::hairline());
}
