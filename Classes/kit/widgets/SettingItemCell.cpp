/*
 * Builds a settings row whose title starts at the left and whose switch, indicator and dot are
 * placed inwards from the right edge, with the value filling the room between. Setters that change
 * the room taken ask for a new layout. Once switchButton() has made a switch, the row acts for it:
 * activation and the accessible state are passed on to it.
 */
#include "kit/widgets/SettingItemCell.h"

#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"
#include "ui/controls/Switch.h"

namespace {
constexpr double kIndentWithIcon = 50;
constexpr double kGap = 8;
constexpr double kDotSize = 7;

Picture pictureOf(SettingItemCell::Indicator indicator)
{
    switch (indicator) {
    case SettingItemCell::Indicator::Check: return Picture::icon("checkmark", 16, Color::accent);
    case SettingItemCell::Indicator::RadioOff: return Picture::named("dict_radio_unselected_icon");
    case SettingItemCell::Indicator::RadioOn: return Picture::named("dict_radio_selected_icon");
    // None gets the chevron too, but setIndicator() hides it.
    default: return Picture::icon("chevron_right", Metric::chevron, Color::off);
    }
}

} // namespace

SettingItemCell::SettingItemCell(const QString& icon, const QString& title)
    : title_(add<Label>(title)), content_(add<Label>(QString(), Type::value, Color::secondary)),
      indicator_(add<ImageView>()), news_(add()),
      line_(addHairline(Qt::TopEdge, Color::separator, icon.isEmpty() ? Metric::margin : kIndentWithIcon))
{
    if (!icon.isEmpty())
        icon_ = add<ImageView>(Picture::icon(icon, Metric::barIcon, Color::title));
    content_->setAlignment(Qt::AlignRight);
    news_->setBackdrop({.fill = Color::danger, .radius = kDotSize / 2});
    news_->resize({kDotSize, kDotSize});
    news_->setHidden(true);
    setIndicator(Indicator::None);
    resize({Metric::screenWidth - 2 * Metric::cardMargin, Metric::row});
}

void SettingItemCell::setTitle(const QString& title)
{
    title_->setText(title);
    setNeedsLayout();
}

void SettingItemCell::setContent(const QString& content)
{
    // No layout is needed, since the label's frame depends on the title and the trailing views,
    // not on the length of the value.
    content_->setText(content);
}

void SettingItemCell::setIndicator(Indicator indicator)
{
    indicator_->setPicture(pictureOf(indicator));
    // The size must be right before layout, which places the neighbours by this width.
    indicator_->sizeToFit();
    indicator_->setHidden(indicator == Indicator::None);
    setSelected(indicator == Indicator::Check || indicator == Indicator::RadioOn);
    setNeedsLayout();
}

void SettingItemCell::setHasNews(bool hasNews)
{
    news_->setHidden(!hasNews);
    setNeedsLayout();
}

Switch* SettingItemCell::switchButton()
{
    if (!switch_) {
        switch_ = add<Switch>();
        // The row as a whole is the control.
        switch_->userInteractionEnabled = false;
        switch_->setActiveFocusOnTab(false);
        switch_->setAccessibleRole(QAccessible::NoRole);
        setAccessibleRole(QAccessible::CheckBox);
        setNeedsLayout();
    }
    return switch_;
}

void SettingItemCell::setPosition(bool first, bool last)
{
    line_->setHidden(first);
    // A row that is alone in its card is both first and last, and gets all four corners.
    setCornerRadius(Metric::cardRadius, (first ? TopCorners : 0) | (last ? BottomCorners : 0));
}

void SettingItemCell::activate()
{
    if (switch_ && isEnabled())
        switch_->activate();
    else
        Control::activate();
}

QString SettingItemCell::shownText() const
{
    return title_->text();
}

QString SettingItemCell::accessibleValue() const
{
    return content_->text();
}

QAccessible::State SettingItemCell::accessibleState() const
{
    return switch_ ? switch_->accessibleState() : Control::accessibleState();
}

void SettingItemCell::stateChanged()
{
    // A row with a switch does not darken under a press.
    setBackgroundColor(isHighlighted() && !switch_ ? Color::pressed : Color::clear);
    title_->setTextColor(isEnabled() ? Color::text : Color::off);
    Control::stateChanged();
}

void SettingItemCell::layoutSubviews()
{
    if (icon_)
        icon_->setCenter({Metric::margin + Metric::barIcon / 2, height() / 2});
    // A dot alone does not bring in the narrower edge of 14; an indicator or a switch does.
    double right = width() - (indicator_->isHidden() && !switch_ ? Metric::margin : 14);
    // Going inwards, hidden or missing views take no room. In a row 351 wide, a 16 wide indicator
    // is centred at 329, a dot after it at 313.5, and the text must end at 306.
    for (View* trailing : std::initializer_list<View*>{switch_, indicator_, news_}) {
        if (trailing && !trailing->isHidden()) {
            trailing->setCenter({right - trailing->width() / 2, height() / 2});
            right -= trailing->width() + kGap / 2;
        }
    }
    const double left = icon_ ? kIndentWithIcon : Metric::margin;
    title_->setFrame(left, 0, title_->sizeThatFits({right - left, height()}).width(), height());
    // If the title leaves no room, the left edge stops at right and the value gets width 0 instead
    // of a negative one.
    content_->setFrame(QRectF(QPointF(std::min(right, title_->frame().right() + kGap), 0), QPointF(right, height())));
}
