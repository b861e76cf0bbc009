#include "lesson/LessonBar.h"

#include "ui/controls/Button.h"
#include "ui/controls/Label.h"

namespace {

constexpr double kButton = Metric::touchTarget;
constexpr double kNextX = Metric::screenWidth - kButton;
constexpr double kPreviousX = kNextX - kButton - 12;

} // namespace

LessonBar::LessonBar(const QString& title, std::function<void()> onBack, std::function<void(int)> onPreviousOrNext)
{
    resize({Metric::screenWidth, Metric::statusBar + Metric::navigationBar});
    setBackgroundColor(QColor::fromRgb(Color::dark.rgb()));
    addButton("chevron_left", "返回", 0, std::move(onBack));
    add<Label>(title, Type::input.bold(), Color::white)
        ->setFrame(kButton, Metric::statusBar, kPreviousX - kButton, Metric::navigationBar);

    pageNumberLbl_ = add<Label>(QString(), Type::value, Color::white);
    pageNumberLbl_->setFrame(kPreviousX, Metric::statusBar, width() - kPreviousX, Metric::navigationBar);
    pageNumberLbl_->setAlignment(Qt::AlignCenter);
    previous_ = addButton("arrow_left", "上一页", kPreviousX, [=] { onPreviousOrNext(-1); });
    next_ = addButton("arrow_right", "下一页", kNextX, [=] { onPreviousOrNext(1); });
    showPage(0, 0);
}

Button* LessonBar::addButton(const char* icon, const QString& name, double x, std::function<void()> onTap)
{
    const Picture picture = Picture::icon(icon, Metric::toolbarIcon, Color::white);
    auto* button = add<Button>(picture, name, std::move(onTap));
    button->setPicture(picture.tinted(Color::quiet), Button::State::Disabled);
    button->setFrame(x, Metric::statusBar, kButton, Metric::navigationBar);
    return button;
}

void LessonBar::showPage(int index, int count)
{
    pageNumberLbl_->setText(count > 0 ? QString::number(index + 1) : QString());
    previous_->setEnabled(index > 0);
    next_->setEnabled(index < count - 1);
}
