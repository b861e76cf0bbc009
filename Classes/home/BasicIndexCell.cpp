/*
 * Draws one card of the feed and works out its height before any card exists. heightFor() and
 * layoutSubviews() add up the same constants and both measure text through heightOfText(), so a
 * change to one must be made in the other, or the texts run into the footer or leave a gap. show()
 * fills the card and asks for a new layout.
 */
#include "home/BasicIndexCell.h"

#include "ui/controls/Label.h"
#include "ui/controls/RemoteImageView.h"

#include <QCache>

namespace {

constexpr double kWidth = Metric::screenWidth / 2;
constexpr double kPictureHeight = 90;
constexpr double kSideMargin = 10;
constexpr double kTextWidth = kWidth - 2 * kSideMargin;
constexpr double kAboveText = 8;
constexpr double kBetweenTexts = 2;
constexpr double kBelowText = 11;
constexpr double kFooterHeight = 28;
constexpr int kMostLines = 5;

// Every reload asks for the height of every card, and breaking lines is what takes the time.
double heightOfText(const QString& text)
{
    // The text alone will do as the key, because style, width and number of lines are the same for
    // both labels. A change of style in one label would need a cache of its own.
    static QCache<QString, double> known(10'000);
    if (const double* height = known.object(text))
        return *height;
    const double height = measureText(text, Type::caption, kTextWidth, kMostLines).height();
    // The cache owns the number and, beyond 10,000 texts, drops those not used for longest; they
    // are then measured again.
    known.insert(text, new double(height));
    return height;
}

QColor colorOfSource(const IndexDataItem& item)
{
    static const QHash<QString, QColor> colors = {
        {"生活英语", Color::sky},   {"知天下", Color::sky},     {"托福讲堂", Color::sky},  {"英文歌曲", Color::sky},
        {"四六级英语", Color::sky}, {"精选阅读", Color::done},  {"影视英语", Color::done}, {"地道口语", Color::lilac},
        {"外国人说", Color::lilac}, {"轻松一刻", Color::amber}, {"双语阅读", Color::amber}};
    // A source listed above has its own colour whatever the type; the type decides only for names
    // that are not listed.
    switch (item.type) {
    case IndexDataItem::Type::Daily: return colors.value(item.display_name, Color::sky);
    case IndexDataItem::Type::Article:
    case IndexDataItem::Type::App: return colors.value(item.display_name, Color::amber);
    default: return colors.value(item.display_name, Color::quiet);
    }
}

} // namespace

BasicIndexCell::BasicIndexCell()
    : imageView_(add<RemoteImageView>(QSizeF(kWidth, kPictureHeight))),
      labelEN_(add<Label>(QString(), Type::caption, Color::ink)),
      labelCN_(add<Label>(QString(), Type::caption, Color::secondary)), divider_(add()),
      labelFrom_(add<Label>(QString(), Type::detail)), shade_(add())
{
    setAccessibleRole(QAccessible::ListItem);
    setBackgroundColor(Color::card);
    labelEN_->setNumberOfLines(kMostLines);
    labelCN_->setNumberOfLines(kMostLines);
    divider_->setBackgroundColor(Color::page);
    // Added after the other views, so that it lies over them and can darken the whole card.
    shade_->fillSuperview();
    addHairline(Qt::RightEdge, Color::feedSeparator);
    addHairline(Qt::BottomEdge, Color::feedSeparator);
}

// With a picture and texts 30 and 15 high this is 90 + 8 + 30 + 2 + 15 + 11 + 28 = 184; without
// the picture it is 94.
double BasicIndexCell::heightFor(const IndexDataItem& item)
{
    return (item.img_url.isEmpty() ? 0 : kPictureHeight) + kAboveText + heightOfText(item.en_desc) + kBetweenTexts +
           heightOfText(item.cn_desc) + kBelowText + kFooterHeight;
}

void BasicIndexCell::show(const IndexDataItem& item)
{
    // Hidden by whether there is an address, not by whether the picture has loaded, which is also
    // what heightFor() goes by.
    imageView_->setHidden(item.img_url.isEmpty());
    imageView_->setImageUrl(item.img_url, {}, [this](bool loaded) {
        if (!loaded)
            imageView_->setPicture(Picture::named("home_item_default_bg"));
    });
    labelEN_->setText(item.en_desc);
    labelEN_->setTextColor(item.isViewed ? Color::secondary : Color::ink);
    labelCN_->setText(item.cn_desc);
    labelFrom_->setText(item.display_name);
    labelFrom_->setTextColor(colorOfSource(item));
    labelFrom_->setAlignment(item.type == IndexDataItem::Type::App ? Qt::AlignHCenter : Qt::AlignRight);
    // The next item may have no picture, or texts of another height, so the old frames no longer
    // fit.
    setNeedsLayout();
}

void BasicIndexCell::layoutSubviews()
{
    Control::layoutSubviews();
    imageView_->setFrame(0, 0, width(), kPictureHeight);
    const double top = (imageView_->isHidden() ? 0 : kPictureHeight) + kAboveText;
    labelEN_->setFrame(kSideMargin, top, kTextWidth, heightOfText(labelEN_->text()));
    labelCN_->setFrame(kSideMargin, labelEN_->frame().bottom() + kBetweenTexts, kTextWidth,
                       heightOfText(labelCN_->text()));
    // The footer is placed from the bottom edge and the texts from the top, so the two meet
    // properly only at the height that heightFor() gave.
    divider_->setFrame(0, height() - kFooterHeight, width(), Metric::hairline());
    labelFrom_->setFrame(kSideMargin, height() - kFooterHeight, kTextWidth, kFooterHeight);
}

void BasicIndexCell::stateChanged()
{
    // The press is shown by the shade alone, at a tenth of black, and the card's own colours stay
    // as they are.
    Control::stateChanged();
    shade_->setBackgroundColor(isHighlighted() ? Color::withOpacity(Color::black, 0.1) : Color::clear);
}

QString BasicIndexCell::shownText() const
{
    return labelEN_->text();
}

QString BasicIndexCell::accessibleValue() const
{
    return labelCN_->text();
}
