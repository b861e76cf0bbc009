/*
 * Draws an icon with a text beside it and measures the pair for a given width. textLeft is what
 * measuring and layout share: it depends on whether the icon shows, which setSpeaks decides. A
 * change there therefore asks for a new layout, and the owner has to measure again.
 */
#include "result/SoundButton.h"

#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"

namespace {

constexpr double kIconSize = 17;
constexpr double kOneLineHeight = 28;
constexpr int kMostLines = 3;

} // namespace

SoundButton::SoundButton(const QString& icon, std::function<void()> action)
    : icon_(add<ImageView>(Picture::icon(icon, kIconSize, Color::softBlue))),
      label_(add<Label>(QString(), Type::value, Color::ink))
{
    onTap = std::move(action);
    label_->setNumberOfLines(kMostLines);
    label_->setAccessibleRole(QAccessible::NoRole);
}

void SoundButton::setText(const QString& text)
{
    // Signs that are too long for a line are broken themselves, so that their label is not left alone on one.
    label_->setText(QString(text).replace(" [", "\u00A0["));
}

void SoundButton::setSpeaks(bool speaks)
{
    // A button without a sound takes no taps and gives up the icon's room to the text.
    setEnabled(speaks);
    icon_->setHidden(!speaks);
    setNeedsLayout();
}

QSizeF SoundButton::sizeThatFits(QSizeF limit) const
{
    const QSizeF text = label_->sizeThatFits({limit.width() - textLeft(), limit.height()});
    const double furtherLines = std::max(0.0, text.height() - Type::value.lineHeight);
    // The first line counts as 28 whatever its own height, and only what goes beyond it is added:
    // with a line height of 20, two lines make 28 + 20 = 48. Rounding the width up keeps the text
    // from wrapping for want of a fraction.
    return {textLeft() + std::ceil(text.width()), kOneLineHeight + furtherLines};
}

void SoundButton::layoutSubviews()
{
    icon_->setFrame(0, 0, kIconSize, kOneLineHeight);
    label_->setFrame(bounds().adjusted(textLeft(), 0, 0, 0));
}

void SoundButton::stateChanged()
{
    Control::stateChanged();
    label_->setTextColor(isHighlighted() ? Color::link : Color::ink);
}

QString SoundButton::shownText() const
{
    // Undoes the no-break space that setText put in.
    return label_->text().isEmpty() ? "发音" : label_->text().replace(QChar::Nbsp, u' ');
}

double SoundButton::textLeft() const
{
    return icon_->isHidden() ? 0 : kIconSize + 5;
}
