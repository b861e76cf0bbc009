/*
 * Lays out a publication as a card whose height depends on its picture and the length of its
 * brief. The table asks `heightFor` before a cell is filled, so that method and `layoutPublish`
 * share the same two helpers and must go on agreeing. Cells are reused, which is why a layout sets
 * everything that differs between publications.
 */
#include "store/accounts/BSAccountPublishCell.h"

#include "ui/controls/Label.h"
#include "ui/controls/RemoteImageView.h"

namespace {

constexpr double kCardWidth = Metric::screenWidth - 2 * Metric::cardMargin;
constexpr double kInset = 12;
constexpr double kTextWidth = kCardWidth - 2 * kInset;
constexpr double kTitleTop = 10;
constexpr double kBodyTop = 38;
constexpr double kDateWidth = 72;
constexpr QSizeF kPicture{kTextWidth, 125};
constexpr double kBottom = 10;
constexpr int kMostLines = 8;

// Without a picture the brief starts at 38, in the picture's place; with one it starts at 38 + 125
// + 8 = 171.
double briefTop(const BSPublish& publish)
{
    return kBodyTop + (publish.thumbnail.isEmpty() ? 0 : kPicture.height() + 8);
}

// Measures with the font, width and line limit of the label; a change to one of them has to be
// made in both places.
double briefHeight(const BSPublish& publish)
{
    return measureText(publish.brief, Type::caption, kTextWidth, kMostLines).height();
}

} // namespace

BSAccountPublishCell::BSAccountPublishCell()
    : card_(contentView()->add()), title_(card_->add<Label>(QString(), Type::row, Color::ink)),
      time_(card_->add<Label>(QString(), Type::detail, Color::secondary)),
      thumbnail_(card_->add<RemoteImageView>(kPicture)),
      brief_(card_->add<Label>(QString(), Type::caption, Color::quiet))
{
    setBackgroundColor(Color::clear);
    // The row itself stays clear when pressed; `setHighlighted` colours the card instead.
    highlightColor = Color::clear;
    card_->setBackgroundColor(Color::card);
    card_->setCornerRadius(Metric::cardRadius);
    title_->setFrame(kInset, kTitleTop, kTextWidth - kDateWidth, Type::row.lineHeight);
    // The title gives up 72 of the text width, so the date begins where it ends and stops at the
    // right inset.
    time_->setFrame(title_->frame().right(), kTitleTop, kDateWidth, Type::row.lineHeight);
    time_->setAlignment(Qt::AlignRight);
    thumbnail_->setFrame({QPointF(kInset, kBodyTop), kPicture});
    brief_->setNumberOfLines(kMostLines);
}

double BSAccountPublishCell::heightFor(const BSPublish& publish)
{
    return briefTop(publish) + briefHeight(publish) + kBottom + Metric::cardMargin;
}

void BSAccountPublishCell::layoutPublish(const BSPublish& publish)
{
    title_->setText(publish.title);
    time_->setText(publish.date.toString("yyyy.MM.dd"));
    thumbnail_->setHidden(publish.thumbnail.isEmpty());
    thumbnail_->setImageUrl(publish.thumbnail);
    brief_->setText(publish.brief);
    brief_->setFrame(kInset, briefTop(publish), kTextWidth, briefHeight(publish));
    // Comes last, since the card's height is taken from the brief's frame.
    card_->setFrame(Metric::cardMargin, 0, kCardWidth, brief_->frame().bottom() + kBottom);
}

void BSAccountPublishCell::setHighlighted(bool highlighted)
{
    TableViewCell::setHighlighted(highlighted);
    card_->setBackgroundColor(highlighted ? Color::pressed : Color::card);
}
