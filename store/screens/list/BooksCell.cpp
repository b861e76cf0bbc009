/*
 * Shows one book row in a fixed frame, with widths that follow the texts. The constructor builds
 * the views once, `showRow` fills them and asks for layout, and `layoutSubviews` measures the
 * texts and places everything. Whether the former price and its coin are visible is settled during
 * layout, so a change to that text takes effect only with a layout pass after it.
 */
#include "store/list/BooksCell.h"

#include "store/parts/StrikeThroughLabel.h"
#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/controls/RemoteImageView.h"

namespace {

constexpr QRectF kCover{8, 8, 72, 72};
constexpr QRectF kButton{246, 30, 66, 29};
constexpr double kTextLeft = 88;
constexpr double kTextRight = 240;
constexpr double kGap = 8;
constexpr double kCoin = 14;
constexpr QColor kCategoryColor{232, 152, 82};

double textWidth(const Label* label)
{
    // Rounded up, so that a fraction of a pixel does not cut the last character.
    return std::ceil(label->sizeThatFits({TextBlock::kUnlimited, TextBlock::kUnlimited}).width());
}

} // namespace

BooksCell::BooksCell()
    : imageVw(contentView()->add<RemoteImageView>(kCover.size())),
      verifiedImageView(contentView()->add<ImageView>(Picture::named("VerifiedImage"), ImageView::Mode::AspectFit)),
      mainLabel(contentView()->add<Label>(QString(), Type::meaning, Color::ink)),
      categoryLabel(contentView()->add<Label>(QString(), Type::caption, kCategoryColor)),
      authorLabel(contentView()->add<Label>(QString(), Type::caption, Color::hint)),
      thirdIndicator(contentView()->add<Label>(QString(), Type::detail, Color::quiet)),
      btnAction(contentView()->add<Button>(QString(), Button::Kind::Secondary)),
      ogPriceLabel(contentView()->add<StrikeThroughLabel>(QString(), Type::detail, Color::hint)),
      ogPriceImage_(contentView()->add<ImageView>(Picture::named("money_disable"), ImageView::Mode::AspectFit))
{
    setBackgroundColor(Color::page);
    thirdIndicator->setNumberOfLines(2);
    thirdIndicator->setAlignment(Qt::AlignTop);
    ogPriceLabel->setStrikeThroughEnabled(true);
    btnAction->setStyle(Type::caption);
    btnAction->setPicturePlace(Button::PicturePlace::Before, 3);
    btnAction->setContentInsets({});
}

void BooksCell::showRow(const BookRow& row, std::function<void()> onAction)
{
    const BSMsgLibMeta meta = row.info.meta();
    const QString typeName = meta.text("typeName");
    const QString oneLine = meta.text("abstractOneLine");
    const double formerPrice = meta.number("originAmount");

    imageVw->setImageUrl(meta.coverHref(), Picture::named("default_book_cover"));
    verifiedImageView->setHidden(!meta.isVerifiedAccount());
    mainLabel->setText(meta.text("title"));
    categoryLabel->setText(typeName.isEmpty() ? QString() : '[' + typeName + ']');
    authorLabel->setText(meta.text("author"));
    // The one-line abstract comes first, the full one stands in for it. The cut to 200 characters
    // precedes the collapsing of white space, so the result can be shorter.
    thirdIndicator->setText((oneLine.isEmpty() ? meta.text("abstract") : oneLine).left(200).simplified());
    // A missing or zero former price becomes an empty text, which layout takes as the sign to hide
    // the label and its coin.
    ogPriceLabel->setText(formerPrice > 0 ? QString::number(formerPrice, 'f', 2) : QString());

    const BookRow::Action action = row.action();
    btnAction->setTitle(action.title);
    btnAction->onTap = std::move(onAction);
    // Both branches are needed: a reused cell may still carry the coin of the row it showed
    // before.
    if (action.isPrice)
        showMoneyImage();
    else
        hideMoneyImage();
    setNeedsLayout();
}

void BooksCell::showMoneyImage()
{
    const Picture coin = Picture::named("money").resized({kCoin, kCoin});
    btnAction->setPicture(coin);
    // The highlighted state has a picture of its own, so `hideMoneyImage` has to clear both.
    btnAction->setPicture(coin.tinted(Color::white), Button::State::Highlighted);
}

void BooksCell::hideMoneyImage()
{
    btnAction->setPicture({});
    btnAction->setPicture({}, Button::State::Highlighted);
}

QString BooksCell::shownText() const
{
    return mainLabel->text();
}

void BooksCell::layoutSubviews()
{
    TableViewCell::layoutSubviews();
    const double column = kTextRight - kTextLeft;
    imageVw->setFrame(kCover);
    verifiedImageView->setFrame(68, 68, 16, 16);
    mainLabel->setFrame(kTextLeft, 6, column, 22);
    categoryLabel->setFrame(kTextLeft, 28, std::min(column, textWidth(categoryLabel)), 18);
    // A category 40 wide ends at 128, so the author starts at 136 and gets 104. Without a category
    // there is no gap either.
    const double authorLeft = categoryLabel->frame().right() + (categoryLabel->text().isEmpty() ? 0 : kGap);
    // A category that fills the column ends at 240 and puts the author at 248; the width would be
    // -8 without the lower bound.
    authorLabel->setFrame(authorLeft, 28, std::max(0.0, kTextRight - authorLeft), 18);
    thirdIndicator->setFrame(kTextLeft, 49, column, 32);
    btnAction->setFrame(kButton);

    // At most 66 - 14 = 52, so a long price cannot spread far beyond the button.
    const double priceWidth = std::min(textWidth(ogPriceLabel), kButton.width() - kCoin);
    // Centres coin, gap of 3 and price as one group over the button, whose middle is at 279. A
    // price 30 wide makes the group 47 wide: 279 - 23.5 = 255.5, rounded to 256, with the text
    // starting at 273.
    const double priceLeft = std::round(kButton.center().x() - (kCoin + 3 + priceWidth) / 2);
    ogPriceImage_->setFrame(priceLeft, 12, kCoin, kCoin);
    ogPriceLabel->setFrame(priceLeft + kCoin + 3, 11, priceWidth, 16);
    ogPriceLabel->setHidden(ogPriceLabel->text().isEmpty());
    ogPriceImage_->setHidden(ogPriceLabel->isHidden());
}
