/*
 * Builds a bubble with an arrow, shows it over a host view and takes it down again. The setters
 * add optional parts, setPopoverSize measures and lays out those parts, and showInView places the
 * bubble by the resulting size, so parts and isBottom must be settled in that order. The view
 * itself spans the host, and contentView_ is the visible bubble within it. The fades and the timer
 * hang on showing_, while leaving_ lets a dismissal start only once.
 */
#include "readerchrome/popups/CustomPopView.h"

#include "readerchrome/skin/NRFontManager.h"
#include "ui/controls/Button.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"
#include "ui/lists/TableView.h"
#include "ui/view/Animation.h"

namespace {

using namespace std::chrono_literals;

constexpr Timing kFade{300ms};
constexpr Timing kBounce{100ms};
constexpr double kBounceScale = 1.1;
constexpr auto kAutoDismissAfter = 3s;
constexpr double kTextInset = 16;
constexpr double kTableInset = 7;
constexpr double kTipHeight = 34;
constexpr double kIconSide = 20;

// Accepts touches and taps and does nothing with them, which keeps them from the views beneath
// while a fade runs.
class Shield : public View {
public:
    bool touchBegan(const Touch&) override { return true; }
    bool takesTaps() const override { return true; }
};

} // namespace

CustomPopView* CustomPopView::makeTip(const QString& text, bool isBottom, const View& host)
{
    auto* tip = new CustomPopView(host.bounds());
    tip->contentView_->autoresizing = FlexibleLeft | (isBottom ? FlexibleBottom : FlexibleTop);
    tip->titleLabel_->setText(text);
    tip->isBottom = isBottom;
    // The arrow's picture points up, as a bubble below its rectangle needs it. One that stands
    // above needs it turned.
    tip->isAngleReverse = isBottom;
    tip->isNeedBounceAnimation = true;
    return tip;
}

void CustomPopView::showAsTip(View* host, const QRectF& rect)
{
    const double extras = (iconImageView_ ? kIconSide : 0) + (closeButton_ ? closeButton_->width() : 0);
    // In a host 320 wide with a gap of 8, an icon of 20 and a close button of 30, 222 is left for
    // the text. The icon and the button must therefore exist by now.
    const double widest = host->width() - 2 * gapToBound - extras - 2 * kTextInset;
    // Rounded up so that the label is not a fraction too narrow. A text of 100.4 asks for 101 + 32
    // = 133, to which setPopoverSize adds the icon and the button.
    setPopoverSize({std::ceil(titleLabel_->sizeThatFits({widest, kTipHeight}).width()) + 2 * kTextInset, kTipHeight});
    showInView(host, rect);
}

CustomPopView* CustomPopView::showAutoDismissedTips(const QString& text, const QRectF& rect, bool isBottom, View* host)
{
    CustomPopView* tip = makeTip(text, isBottom, *host);
    tip->isAutoDismiss = true;
    tip->showAsTip(host, rect);
    return tip;
}

CustomPopView* CustomPopView::showCanBeClickedTips(const QString& text, const QRectF& rect, bool isBottom, View* host,
                                                   std::function<void()> onClicked,
                                                   const std::optional<QString>& iconUrlString)
{
    CustomPopView* tip = makeTip(text, isBottom, *host);
    tip->onClicked = std::move(onClicked);
    tip->isUserEnabled = true;
    tip->setIsNeedClick(true);
    tip->setIsNeedClose(true);
    // Only the presence of a value counts: an empty string also makes room for an icon.
    tip->setIsNeedIcon(iconUrlString.has_value());
    tip->showAsTip(host, rect);
    return tip;
}

CustomPopView::CustomPopView(const QRectF& frame)
    : contentView_(add()), frameImageView_(contentView_->add<ImageView>(Picture(), ImageView::Mode::Stretch)),
      angleImageView_(contentView_->add<ImageView>()),
      customLabel_(contentView_->add<Label>(QString(), Type::caption, Color::white)),
      titleLabel_(contentView_->add<Label>(QString(), Type::caption, Color::white))
{
    setFrame(frame);
    autoresizing = FlexibleSize;
    contentView_->setClipsToBounds(true);
    contentView_->setAccessibleRole(QAccessible::ToolTip);
    for (Label* label : {customLabel_, titleLabel_}) {
        label->setAlignment(Qt::AlignHCenter);
        label->setStyle(NRFontManager::sharedManager().inCurrentFace(Type::caption));
    }
    customLabel_->setHidden(true);
}

// ---- Parts

void CustomPopView::setIsNeedClose(bool needed)
{
    if (needed && !closeButton_) {
        closeButton_ = contentView_->add<Button>(Picture::named("public_guanbi_normal"), "关闭", [this] { dismiss(); });
        closeButton_->setPicture(Picture::named("public_guanbi_highlight"), Button::State::Highlighted);
    } else if (!needed && closeButton_) {
        // The pointer is cleared along with the button, because layout and touchEnded go by it.
        // The bubble keeps its old width until setPopoverSize is called again.
        std::exchange(closeButton_, nullptr)->dispose();
    }
}

void CustomPopView::setIsNeedIcon(bool needed)
{
    if (needed && !iconImageView_) {
        iconImageView_ = contentView_->add<ImageView>(Picture(), ImageView::Mode::AspectFill);
        iconImageView_->resize({kIconSide, kIconSide});
        iconImageView_->setBorder(Color::white, 1);
    } else if (!needed && iconImageView_) {
        std::exchange(iconImageView_, nullptr)->dispose();
    }
}

void CustomPopView::setIsNeedClick(bool needed)
{
    // Made once and afterwards only switched on and off, so repeated calls do not add a second
    // gesture that would report a tap twice.
    if (!click_)
        click_ = titleLabel_->addGesture<TapGesture>([this] { viewDidClick(); });
    click_->enabled = needed;
}

void CustomPopView::setIsNeedTableView(bool needed)
{
    if (needed && !tableView_) {
        tableView_ = contentView_->add<TableView>();
        tableView_->setBackgroundColor(Color::clear);
        tableView_->setSeparator(Color::clear);
    } else if (!needed && tableView_) {
        std::exchange(tableView_, nullptr)->dispose();
    }
}

void CustomPopView::setPopoverSize(QSizeF size)
{
    // The standard pictures are used only where the caller has not set others through the
    // accessors.
    if (frameImageView_->picture().isNull())
        frameImageView_->setPicture(Picture::named("common_tips_kuang"));
    if (angleImageView_->picture().isNull())
        angleImageView_->setPicture(Picture::named("common_tips_sanjiao"));
    angleImageView_->sizeToFit();

    const double arrow = angleImageView_->height();
    const double icon = iconImageView_ ? iconImageView_->width() : 0;
    const double close = closeButton_ ? closeButton_->width() : 0;
    popoverSize_ = size + QSizeF(icon + close, 0);
    // The arrow takes its room at the top of a bubble below the rectangle, and at the bottom of
    // one above it. With an arrow of 8 and a text area of 34, the area starts at 8 in a content
    // view 46 high, or at 2 in one 44 high.
    const QRectF area(QPointF(0, isBottom ? topShadowHeight : arrow), popoverSize_);

    contentView_->setFrame(0, 0, area.width(),
                           arrow + area.height() + (isBottom ? topShadowHeight : bottomShadowHeight));
    frameImageView_->setFrame(area.adjusted(0, -topShadowHeight, 0, bottomShadowHeight));
    customLabel_->setFrame(area.adjusted(kTextInset, 0, -kTextInset - icon - close, 0));
    // Moved past the icon. In a bubble 183 wide with an icon of 20 and a close button of 30, the
    // title runs from 36 to 137, between the icon's right edge at 30 and the button's left edge at
    // 138.
    titleLabel_->setFrame(customLabel_->frame().translated(icon, 0));
    if (tableView_)
        tableView_->setFrame(area.adjusted(kTableInset, 0, -kTableInset, 0));
    if (iconImageView_)
        iconImageView_->setCenter({kIconSide, area.center().y()});
    if (closeButton_)
        closeButton_->setCenter({area.width() - close, area.center().y()});
}

// ---- Coming

void CustomPopView::showInView(View* host, const QRectF& rect)
{
    // The bubble needs its superview before appear, since shieldHost puts the shield there.
    host->addSubview(this);
    place(*host, rect);
    appear();
    // The three seconds include the fade in. An earlier dismissal renews showing_ and so drops
    // this timer.
    if (isAutoDismiss)
        MainQueue::after(showing_, kAutoDismissAfter, [this] { dismiss(); });
}

void CustomPopView::place(const View& host, const QRectF& rect)
{
    const double x = rect.center().x();
    const double reach = popoverSize_.width() / 2 + gapToBound;
    // Keeps the bubble inside the host. At a width of 320 and a popover of 183, reach is 99.5: a
    // rectangle centred at 300 gives 220.5, one at 40 gives 99.5, and one at 160 stays.
    const double centre = x + reach > host.width() ? host.width() - reach : std::max(x, reach);
    const double half = contentView_->height() / 2;
    contentView_->setCenter({centre, isBottom ? rect.top() - half : rect.bottom() + half});

    // The arrow keeps pointing at the rectangle even when the bubble was pushed inwards. Its
    // origin is within contentView_, so this must follow setCenter.
    angleImageView_->setOrigin({x - angleImageView_->width() / 2 - contentView_->frame().x(),
                                isBottom ? contentView_->height() - angleImageView_->height() : 0});
    angleImageView_->setAngle(isAngleReverse ? 180 : 0);
    passesTouches = isUserEnabled;
}

void CustomPopView::appear()
{
    shieldHost(true);
    setAlpha(0);
    const auto done = [this](bool) { shieldHost(false); };
    if (!isNeedBounceAnimation)
        return Animation::run(showing_, kFade, [this] { setAlpha(1); }, done);

    const auto grow = [this] {
        setAlpha(1);
        contentView_->setZoom(kBounceScale);
    };
    // The shield stays through both halves of the bounce, because done is handed only to the
    // second.
    Animation::run(showing_, kBounce, grow, [this, done](bool) {
        Animation::run(showing_, kBounce, [this] { contentView_->setZoom(1); }, done);
    });
}

/// A view of its own, not the host's switch: that would stay off if the bubble were deleted in mid-fade.
void CustomPopView::shieldHost(bool shields)
{
    if (shields && !shield_ && superview()) {
        shield_ = add<Shield>();
        // Moved from the bubble to the host and so above the bubble, which gets no touches either
        // during a fade. As it is no longer a subview of the bubble, it has to be disposed of
        // separately.
        superview()->addSubview(shield_);
        shield_->fillSuperview();
    } else if (!shields && shield_) {
        std::exchange(shield_, nullptr)->dispose();
    }
}

// ---- Going

void CustomPopView::dismiss()
{
    // A further tap, Escape or timer during the fade out changes nothing.
    if (std::exchange(leaving_, true))
        return;
    // Also drops the end of an unfinished fade in, which would lift the shield too early.
    showing_.renewLifetime();
    shieldHost(true);
    Animation::run(showing_, kFade, [this] { setAlpha(0); }, [this](bool) { remove(); });
}

void CustomPopView::remove()
{
    leaving_ = true;
    showing_.endLifetime();
    shieldHost(false);
    dispose();
    // Taken out of the member before the call, so a second remove does not report again. The
    // shield is gone by then, and the host takes touches.
    if (const auto dismissed = std::exchange(onDismissed, nullptr))
        dismissed();
}

void CustomPopView::viewDidClick()
{
    // Runs a copy, so the closure stays alive even if the handler replaces onClicked. A handler
    // that dismisses the bubble itself does no harm, as the dismiss below then returns at once.
    if (const auto clicked = onClicked)
        clicked();
    dismiss();
}

void CustomPopView::touchEnded(const Touch&)
{
    if (!closeButton_)
        dismiss();
}

bool CustomPopView::keyPressed(const QKeyEvent& key)
{
    // While the bubble is leaving, Escape is not taken and can go to someone else.
    if (key.key() != Qt::Key_Escape || leaving_)
        return false;
    dismiss();
    return true;
}
