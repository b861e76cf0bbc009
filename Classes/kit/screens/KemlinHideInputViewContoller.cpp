/*
 * Builds the bar over the keyboard at the first request and returns the same one afterwards, so
 * that several inputs can share it. `clearEditButton` calls `keyboardFunction` first, so either
 * may be asked for first.
 */
#include "kit/screens/KemlinHideInputViewContoller.h"

#include "ui/controls/Button.h"
#include "ui/desktop/OnScreenKeyboard.h"

namespace {
constexpr double kButtonWidth = 68;
} // namespace

View* KemlinHideInputViewContoller::keyboardFunction()
{
    if (bar_)
        return bar_;
    bar_ = own<View>();
    OnScreenKeyboard::showOnlyWithIt(bar_);
    bar_->passesTouches = true;
    bar_->resize({Metric::screenWidth, Metric::inputBar});

    clear_ = bar_->add<Button>("清空", Button::Kind::Plain, [this] { clearEdit(); });
    clear_->setStyle(Type::meaning);
    auto* hide = bar_->add<Button>(Picture::icon("keyboard_chevron_compact_down", Metric::tabIcon), "收起键盘",
                                   [this] { hideInput(); });
    // The two buttons stand at the right edge: on a bar 375 wide they begin at 375 - 136 = 239 and
    // at 239 + 68 = 307.
    double left = bar_->width() - 2 * kButtonWidth;
    for (Button* button : {clear_, hide}) {
        button->setFill(Color::pressed);
        button->setFrame(std::exchange(left, left + kButtonWidth), 0, kButtonWidth, Metric::inputBar);
    }
    clear_->setCornerRadius(Metric::buttonRadius, TopLeftCorner);
    View* divider = clear_->add();
    divider->setBackgroundColor(Color::barSeparator);
    // Lies just inside the right edge of the clear button, 10 short of its top and bottom.
    divider->setFrame(kButtonWidth - Metric::hairline(), 10, Metric::hairline(), Metric::inputBar - 20);
    return bar_;
}

Button* KemlinHideInputViewContoller::clearEditButton()
{
    keyboardFunction();
    return clear_;
}

void KemlinHideInputViewContoller::hideInput()
{
    frameView()->endEditing();
}
