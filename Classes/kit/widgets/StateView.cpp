#include "kit/widgets/StateView.h"

#include "ui/controls/Button.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"

namespace {
constexpr QSizeF kDrawingSize{96, 72};
constexpr double kEmptyIcon = 64;
constexpr double kButtonWidth = 120;
} // namespace

StateView::StateView()
    : drawing_(add<ImageView>()), what_(add<Label>()), help_(add<Label>(QString(), Type::value, Color::secondary)),
      button_(add<Button>(QString(), Button::Kind::Primary))
{
    setBackgroundColor(Color::page);
    for (Label* label : {what_, help_}) {
        label->setAlignment(Qt::AlignHCenter);
        label->setNumberOfLines(3);
    }
    button_->setHidden(true);
}

void StateView::showEmpty(const QString& icon, const QString& sentence, const QString& buttonTitle,
                          std::function<void()> action)
{
    show(Picture::icon(icon, kEmptyIcon, Color::drawing), sentence, Color::hint, {}, buttonTitle, std::move(action));
}

void StateView::showFailure(const QString& what, const QString& help, std::function<void()> retry)
{
    show(Picture::named("no_network_icon"), what, Color::quiet, help, "重新加载", std::move(retry));
}

void StateView::show(const Picture& drawing, const QString& what, QColor color, const QString& help,
                     const QString& buttonTitle, std::function<void()> action)
{
    drawing_->setPicture(drawing);
    what_->setText(what);
    what_->setTextColor(color);
    help_->setText(help);
    button_->setTitle(buttonTitle);
    button_->setHidden(!action);
    button_->onTap = std::move(action);
    setHidden(false);
    setNeedsLayout();
}

void StateView::layoutSubviews()
{
    const double textWidth = width() - 4 * Metric::margin;
    const double what = what_->heightForWidth(textWidth);
    const double help = help_->heightForWidth(textWidth);
    const double button = button_->isHidden() ? 0 : 24 + Metric::button;
    // A little above the middle, where the eye looks for it.
    double top = std::max(0.0, (height() - (kDrawingSize.height() + 16 + what + 4 + help + button)) * 0.38);

    drawing_->setFrame({QPointF((width() - kDrawingSize.width()) / 2, top), kDrawingSize});
    top += kDrawingSize.height() + 16;
    what_->setFrame(2 * Metric::margin, top, textWidth, what);
    top += what + (help > 0 ? 4 : 0);
    help_->setFrame(2 * Metric::margin, top, textWidth, help);
    const double wide = std::max(kButtonWidth, button_->sizeThatFits(size()).width());
    button_->setFrame((width() - wide) / 2, top + help + 24, wide, Metric::button);
}
