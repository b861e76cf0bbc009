/*
 * Lays out a fixed row with a portrait, two lines of text and a chevron, and fills it from the
 * settings on request. The constructor leaves both texts empty, so the owner has to call
 * showAccount() at first and again after each change of account.
 */
#include "shell/settings/AccountRow.h"

#include "settings/DictSettings.h"
#include "settings/Servers.h"
#include "ui/controls/Label.h"
#include "ui/controls/RemoteImageView.h"

namespace {
constexpr double kPortraitSize = 44;
constexpr double kTextLeft = 70;
} // namespace

AccountRow::AccountRow()
{
    resize({Metric::screenWidth - 2 * Metric::cardMargin, Metric::tallRow});
    setCornerRadius(Metric::cardRadius);

    const QRectF circle(Metric::margin, (height() - kPortraitSize) / 2, kPortraitSize, kPortraitSize);
    // Lies in the same circle as the portrait and beneath it, so it is what remains visible when
    // the portrait is hidden. The radius of 22, half of 44, makes the square round.
    auto* figure = add<ImageView>(Picture::icon("person_fill", Metric::barIcon, Color::softBlue));
    figure->setBackdrop({.fill = Color::accentWash, .radius = kPortraitSize / 2});
    figure->setFrame(circle);
    portrait_ = add<RemoteImageView>();
    portrait_->setBackdrop({.radius = kPortraitSize / 2});
    portrait_->setFrame(circle);

    // The two margins taken off on the right keep long names clear of the chevron, whose centre is
    // 21 from the edge.
    const double textWidth = width() - kTextLeft - 2 * Metric::margin;
    name_ = add<Label>(QString(), Type::input);
    name_->setFrame(kTextLeft, 11, textWidth, Type::input.lineHeight);
    detail_ = add<Label>(QString(), Type::detail, Color::secondary);
    detail_->setFrame(kTextLeft, 36, textWidth, Type::detail.lineHeight);
    add<ImageView>(Picture::icon("chevron_right", Metric::chevron, Color::off))
        ->setCenter({width() - 21, height() / 2});
}

void AccountRow::showAccount()
{
    const DictSettings& settings = DictSettings::sharedInstance();
    const bool loggedIn = settings.isLoggedIn();
    // An account without a name is shown by its id.
    const QString name = settings.authUserName().isEmpty() ? settings.authUserId() : settings.authUserName();
    name_->setText(loggedIn ? name : "登录");
    detail_->setText(loggedIn ? "账号与同步" : Servers::isConfigured(Server::Login) ? kInvitation : "需要先设置服务器");
    // Logged out, the address is empty even if one is still stored, so the last person's portrait
    // disappears.
    const QString portrait = loggedIn ? settings.userImageUrl() : QString();
    portrait_->setHidden(portrait.isEmpty());
    portrait_->setImageUrl(portrait);
}

void AccountRow::stateChanged()
{
    setBackgroundColor(isHighlighted() ? Color::pressed : Color::clear);
}

QString AccountRow::shownText() const
{
    return name_->text();
}
