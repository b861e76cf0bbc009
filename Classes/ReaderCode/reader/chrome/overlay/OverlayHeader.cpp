/*
 * Places the back button at the left edge and packs the other four against the right. The buttons
 * are made with empty pictures, so refreshSkin has to run before they show icons, and again after
 * a change of skin.
 */
#include "readerchrome/overlay/OverlayHeader.h"

#include "readerchrome/skin/SkinPalette.h"
#include "ui/controls/Button.h"

namespace {
constexpr double kEdge = 4;
}

OverlayHeader::OverlayHeader()
    : buttonBack(add<Button>(Picture(), "返回")), buttonCatalog(add<Button>(Picture(), "目录")),
      buttonSearch(add<Button>(Picture(), "搜索")), buttonShare(add<Button>(Picture(), "分享")),
      buttonBookmark(add<Button>(Picture(), "书签")), line_(addHairline(Qt::BottomEdge))
{
    setAccessibleRole(QAccessible::ToolBar);
    resize({Metric::screenWidth, Metric::navigationBar});
    buttonBack->setFrame(kEdge, 0, Metric::touchTarget, height());
    double left = width() - kEdge;
    // Filled from the right edge inwards, so on screen the order is the reverse of this list. The
    // subtraction comes first, which makes left the near edge of the button being placed.
    for (Button* button : {buttonBookmark, buttonShare, buttonSearch, buttonCatalog})
        button->setFrame(left -= Metric::touchTarget, 0, Metric::touchTarget, height());
}

void OverlayHeader::refreshSkin()
{
    const SkinPalette skin;
    setBackgroundColor(skin.bar);
    line_->setBackgroundColor(skin.line);
    skin.dress(*buttonBack, Picture::icon("chevron_left"));
    skin.dress(*buttonCatalog, Picture::icon("list_bullet"));
    skin.dress(*buttonSearch, Picture::icon("search"));
    skin.dress(*buttonShare, Picture::icon("square_arrow_up"));
    skin.dress(*buttonBookmark, Picture::icon("bookmark"));
    buttonBookmark->setPicture(Picture::icon("bookmark_fill").tinted(skin.accent), Button::State::Selected);
}
