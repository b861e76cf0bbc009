/*
 * Lays five captioned buttons side by side in equal shares of the bar and colours them from the
 * current palette. The constructor fixes only frames and type; pictures and colours come from
 * refreshSkin, which has to run before the icons can show and again when the skin changes. Which
 * button is selected is left to the holder of the public pointers.
 */
#include "readerchrome/overlay/OverlayFooter.h"

#include "readerchrome/skin/SkinPalette.h"
#include "ui/controls/Button.h"

OverlayFooter::OverlayFooter()
    : buttonSetting(add<Button>("设置")), buttonProgress(add<Button>("进度")), buttonMode(add<Button>("夜间")),
      buttonBookDetail(add<Button>("详情")), buttonFeedback(add<Button>("反馈")), line_(addHairline(Qt::TopEdge))
{
    setAccessibleRole(QAccessible::ToolBar);
    resize({Metric::screenWidth, Metric::tabBar});
    const std::array buttons{buttonSetting, buttonProgress, buttonMode, buttonBookDetail, buttonFeedback};
    const double share = width() / buttons.size();
    double left = 0;
    for (Button* button : buttons) {
        button->setStyle(Type::tab);
        button->setPicturePlace(Button::PicturePlace::Above, 3);
        // The exchange returns the old left and stores the next: five buttons on a bar 375 wide
        // start at 0, 75, 150, 225 and 300.
        button->setFrame(std::exchange(left, left + share), 0, share, height());
    }
}

void OverlayFooter::refreshSkin()
{
    const SkinPalette skin;
    setBackgroundColor(skin.bar);
    line_->setBackgroundColor(skin.line);
    // Without a chosenIcon the selected state keeps the shape and changes only colour.
    const auto dress = [&](Button* button, const QString& icon, const QString& chosenIcon = {}) {
        button->setPicture(Picture::icon(icon, Metric::tabIcon, skin.idle));
        button->setTitleColor(skin.idle);
        button->setPicture(Picture::icon(chosenIcon.isEmpty() ? icon : chosenIcon, Metric::tabIcon, skin.accent),
                           Button::State::Selected);
        button->setTitleColor(skin.accent, Button::State::Selected);
    };
    dress(buttonSetting, "textformat_size");
    dress(buttonProgress, "slider_horizontal_3");
    dress(buttonMode, "moon", "moon_fill");
    dress(buttonBookDetail, "info_circle");
    dress(buttonFeedback, "ellipses_bubble");
}
