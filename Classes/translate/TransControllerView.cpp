#include "translate/TransControllerView.h"

#include "ui/controls/Button.h"

namespace {

constexpr double kButton = 28;
constexpr double kPitch = 58;

} // namespace

TransControllerView::TransControllerView(TransControllerViewDelegate& delegate)
{
    passesTouches = true;
    add<Button>(Picture::named("icon_voice"), "朗读译文", [&delegate] { delegate.pronounce(); });
    add<Button>(Picture::named("icon_copy"), "复制译文", [&delegate] { delegate.doCopy(); });
    add<Button>(Picture::named("icon_full_screen"), "全屏", [&delegate] { delegate.enterFullScreen(); });
    add<Button>(Picture::named("icon_share"), "分享", [&delegate] { delegate.shareTranslation(); });
}

void TransControllerView::setButtonsEnabled(bool enabled)
{
    for (View* button : subviews())
        static_cast<Button*>(button)->setEnabled(enabled);
}

void TransControllerView::layoutSubviews()
{
    const QList<View*> buttons = subviews();
    double left = width() - kButton - kPitch * (buttons.size() - 1);
    for (View* button : buttons)
        button->setFrame(std::exchange(left, left + kPitch), (height() - kButton) / 2, kButton, kButton);
}
