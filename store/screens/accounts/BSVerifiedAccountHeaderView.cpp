/*
 * Stacks an account's page header: a background picture, a translucent band over its lower part
 * with two buttons and the fan count, and the cover on top. It keeps no state of the account. Taps
 * go out through the two functions given to the constructor, and the page pushes new values in
 * through the setters.
 */
#include "store/accounts/BSVerifiedAccountHeaderView.h"

#include "store/accounts/AccountCover.h"
#include "store/accounts/AccountFollowing.h"
#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/controls/RemoteImageView.h"

namespace {
constexpr QSizeF kPicture{Metric::screenWidth, 135};
constexpr double kBandTop = 87;
// The band takes the lower 135 - 87 = 48 of the picture.
constexpr double kBandHeight = kPicture.height() - kBandTop;
constexpr double kColumnsLeft = 80;
constexpr double kColumn = 80;

// Columns are counted from 0 and lie within the band: they start at 80, 160 and 240.
QRectF column(int index)
{
    return {kColumnsLeft + index * kColumn, 0, kColumn, kBandHeight};
}
} // namespace

BSVerifiedAccountHeaderView::BSVerifiedAccountHeaderView(std::function<void()> showDetail,
                                                         std::function<void()> toggleFollowing)
    : background_(add<RemoteImageView>(kPicture))
{
    setBackgroundColor(Color::page);
    // Four more at the bottom, 139 in all, leave a strip of the page's colour under the picture.
    resize(kPicture.grownBy({0, 0, 0, 4}));
    background_->setFrame({{}, kPicture});

    View* band = add();
    band->setFrame(0, kBandTop, width(), kBandHeight);
    band->setBackgroundColor(Color::withOpacity(Color::card, 0.95));

    auto* btnShowDetail = band->add<Button>("详细介绍");
    btnShowDetail->onTap = std::move(showDetail);
    btnShowDetail->setFrame(column(0));
    // Starts as not followed, the state the page's `AccountFollowing` also starts from, so the two
    // agree before the first change.
    btnFav_ = band->add<Button>(AccountFollowing::buttonTitle(false));
    btnFav_->onTap = std::move(toggleFollowing);
    btnFav_->setFrame(column(1));
    for (Button* button : {btnShowDetail, btnFav_}) {
        button->setStyle(Type::meaning);
        button->setTitleColor(Color::accent);
        // The line stands at the button's right edge, at 160 and 240, and so divides the three
        // columns.
        band->add<ImageView>(Picture::named("AccountHeaderLine"))->setOrigin({button->frame().right(), 5});
    }

    fansCount_ = band->add<Label>("粉丝", Type::caption, Color::secondary);
    fansCount_->setAlignment(Qt::AlignHCenter);
    fansCount_->setNumberOfLines(2);
    fansCount_->setFrame(column(2));

    cover_ = add<AccountCover>();
    // Added after the band, which it overlaps from 87 down to 59 + 66 = 125. It ends at 76 across,
    // just short of the first column.
    cover_->setOrigin({10, 59});
}

void BSVerifiedAccountHeaderView::setCover(const QString& url)
{
    cover_->setImageUrl(url);
}

void BSVerifiedAccountHeaderView::setBackground(const QString& url)
{
    background_->setImageUrl(url);
}

void BSVerifiedAccountHeaderView::refreshFansCount(qint64 count)
{
    // The line break puts the number under the word, which needs the label's two lines.
    fansCount_->setText(QString("粉丝\n%1").arg(count));
}

void BSVerifiedAccountHeaderView::refreshIsFaved(bool followed)
{
    btnFav_->setTitle(AccountFollowing::buttonTitle(followed));
}

void BSVerifiedAccountHeaderView::setFavEnabled(bool enabled)
{
    btnFav_->setEnabled(enabled);
}
