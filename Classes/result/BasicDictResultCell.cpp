/*
 * Draws one foldable card of the result list from a title strip, a web page and an optional strip
 * for more. The cell only displays its state: taps go out through onFold and onMore, and the owner
 * answers with setFolded. Both rowHeight and layoutSubviews derive from the fold flag and the
 * page's current report, so the two must keep agreeing on which parts are visible.
 */
#include "result/BasicDictResultCell.h"

#include "result/DictResultWebView.h"
#include "ui/controls/Button.h"
#include "ui/controls/ImageView.h"

namespace {

constexpr double kCardWidth = Metric::screenWidth - 2 * Metric::cardMargin;
constexpr double kTitleHeight = 40;
/// The page colour shows through between the parts of a card.
constexpr double kSeam = 1;

/// A white strip across the card, with its text at the left and room for an arrow at the right.
void makeStrip(Button* strip, double height, QColor textColor)
{
    // The top of 0 is final for the title strip; layoutSubviews moves the other strip below the
    // page.
    strip->setFrame(Metric::cardMargin, 0, kCardWidth, height);
    strip->setTitleColor(textColor);
    strip->setFill(Color::card);
    strip->setFill(Color::pressed, Button::State::Highlighted);
    strip->setContentAlignment(Qt::AlignLeft);
    strip->setContentInsets({Metric::margin, 0, 40, 0});
}

ImageView* addArrow(Button* strip, const QString& icon)
{
    auto* arrow = strip->add<ImageView>(Picture::icon(icon, Metric::chevron, Color::secondary));
    // Lets a tap on the arrow reach the strip beneath it.
    arrow->userInteractionEnabled = false;
    // Reads the strip's size, so makeStrip has to run first. The centre lies in the middle of the
    // 40 that the strip's insets keep free at the right.
    arrow->setCenter({strip->width() - 20, strip->height() / 2});
    return arrow;
}

} // namespace

BasicDictResultCell::BasicDictResultCell(const QString& title)
    : title_(contentView()->add<Button>(title, Button::Kind::Plain, [this] { onFold(); })),
      webview_(contentView()->add<DictResultWebView>(DictResultWebView::Form::Section)),
      moreButton_(contentView()->add<Button>(QString(), Button::Kind::Plain, [this] { onMore(); }))
{
    setBackgroundColor(Color::clear);
    makeStrip(title_, kTitleHeight, Color::title);
    foldArrow_ = addArrow(title_, "chevron_up");
    webview_->setFrame(Metric::cardMargin, kTitleHeight + kSeam, kCardWidth, 0);
    webview_->setAccessibleName(title + "内容");
    makeStrip(moreButton_, Metric::row, Color::link);
    moreButton_->setStyle(Type::value);
    moreButton_->setCornerRadius(Metric::cardRadius, BottomCorners);
    addArrow(moreButton_, "chevron_right");
}

void BasicDictResultCell::setFolded(bool folded)
{
    isFold_ = folded;
    foldArrow_->setPicture(Picture::icon(folded ? "chevron_down" : "chevron_up", Metric::chevron, Color::secondary));
    setNeedsLayout();
}

bool BasicDictResultCell::hasMore() const
{
    // A folded cell has no second strip, whatever its page has reported.
    return !isFold_ && webview_->report() && webview_->report()->more;
}

double BasicDictResultCell::rowHeight() const
{
    // An open page 200 high without a further strip gives 40 + 1 + 200 = 241 plus the card margin;
    // folded, the same cell takes 40 plus the margin.
    const double page = isFold_ ? 0 : kSeam + webview_->contentHeight();
    return kTitleHeight + page + (hasMore() ? kSeam + moreButton_->height() : 0) + Metric::cardMargin;
}

void BasicDictResultCell::layoutSubviews()
{
    TableViewCell::layoutSubviews();
    title_->setCornerRadius(Metric::cardRadius, isFold_ ? AllCorners : TopCorners);
    // Transparent, not hidden: a folded page must go on drawing to be ready when it opens.
    webview_->setAlpha(isFold_ ? 0 : 1);
    // A transparent page still occupies its place, so it must also stop taking input.
    webview_->setEnabled(!isFold_);
    webview_->resize({kCardWidth, webview_->contentHeight()});
    // The lowest visible part carries the rounded bottom corners.
    webview_->setCornerRadius(hasMore() ? 0 : Metric::cardRadius, BottomCorners);
    moreButton_->setHidden(!hasMore());
    if (hasMore()) {
        moreButton_->setTitle(webview_->report()->more->title);
        // Depends on the resize above, since the strip hangs from the page's new bottom edge.
        moreButton_->setOrigin({Metric::cardMargin, webview_->frame().bottom() + kSeam});
    }
}
