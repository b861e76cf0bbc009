/*
 * Lays out one comment as a card: a top line with name, date and reply button, stars on an item's
 * page, then the text. The height is computed from the comment alone, so a list can ask for it
 * before a cell exists, and the cell uses the same function to size its card. The page is fixed at
 * construction, while everything that depends on the comment is set anew for each use.
 */
#include "store/comments/BSCommentCell.h"

#include "store/parts/RatingStars.h"
#include "ui/controls/Button.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"

namespace {

constexpr double kCardWidth = Metric::screenWidth - 2 * Metric::cardMargin;
constexpr double kInset = 12;
constexpr double kTextWidth = kCardWidth - 2 * kInset;
constexpr double kNameTop = 10;
constexpr double kNameHeight = 20;
constexpr double kStarSize = 12;
constexpr double kReplyWidth = 52;
constexpr double kBottom = 10;
/// No comment may cost more than a few screens to draw.
constexpr int kMostLines = 60;

double textTop(BSCommentCell::Page page)
{
    // The text starts at 10 + 20 + 4 = 34 on an account's page, and 16 lower, at 50, where the
    // stars stand between.
    return kNameTop + kNameHeight + 4 + (page == BSCommentCell::Page::Item ? kStarSize + 4 : 0);
}

} // namespace

BSCommentCell::BSCommentCell(Page page)
    : page_(page), card_(contentView()->add()), verified_(card_->add<ImageView>(Picture::named("VerifiedImage"))),
      userName_(card_->add<Label>()), time_(card_->add<Label>(QString(), Type::detail, Color::secondary)),
      stars_(card_->add<RatingStars>(kStarSize)), content_(card_->add<Label>(QString(), Type::value, Color::ink)),
      replyButton_(card_->add<Button>("回复"))
{
    setBackgroundColor(Color::clear);
    card_->setBackgroundColor(Color::card);
    card_->addHairline(Qt::BottomEdge, Color::separator, kInset);
    verified_->setOrigin({kInset, kNameTop});
    stars_->setOrigin({kInset, kNameTop + kNameHeight + 2});
    stars_->setHidden(page == Page::Account);
    content_->setNumberOfLines(kMostLines);
    replyButton_->setStyle(Type::value);
    replyButton_->setTitleColor(Color::accent);
    replyButton_->setFrame(kCardWidth - kReplyWidth, kNameTop, kReplyWidth, kNameHeight);
}

double BSCommentCell::heightFor(const BSComment& comment, Page page)
{
    // Text 40 high on an item's page gives 50 + 40 + 10 = 100. The line limit must match the one
    // set on the content label, or long comments would be cut off or leave a gap.
    return textTop(page) + measureText(comment.content, Type::value, kTextWidth, kMostLines).height() + kBottom;
}

void BSCommentCell::layoutComment(const BSComment& comment, bool isVerifiedAccount, std::function<void()> reply)
{
    const double height = heightFor(comment, page_);
    card_->setFrame(page_ == Page::Account ? Metric::cardMargin : 0, 0, kCardWidth, height);

    // Both cases are written out for visibility, style and colour, since a reused cell may last
    // have shown the other kind of author.
    verified_->setHidden(!isVerifiedAccount);
    userName_->setStyle(isVerifiedAccount ? Type::value.bold() : Type::value);
    userName_->setTextColor(isVerifiedAccount ? Color::ink : Color::quiet);
    userName_->setText(comment.userName);
    time_->setText(comment.date.toString("yyyy.MM.dd"));

    const double left = isVerifiedAccount ? verified_->frame().right() + 5 : kInset;
    // The date is measured first and keeps its full width; the name gets what remains before the
    // reply button, less a gap of 10. Text and style must already be set on both labels here,
    // because the measurements read them.
    const double date = std::ceil(measureText(time_->text(), time_->style()).width());
    const double name = userName_->sizeThatFits({replyButton_->x() - date - 10 - left, kNameHeight}).width();
    userName_->setFrame(left, kNameTop, name, kNameHeight);
    time_->setFrame(left + name + 10, kNameTop, date, kNameHeight);

    stars_->setRating(comment.score);
    content_->setText(comment.content);
    // What is left between the top of the text and the bottom inset is exactly the measured text
    // height.
    content_->setFrame(kInset, textTop(page_), kTextWidth, height - textTop(page_) - kBottom);
    replyButton_->onTap = std::move(reply);
}
