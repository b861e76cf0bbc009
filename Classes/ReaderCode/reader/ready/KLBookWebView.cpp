/*
 * Stores a menu's text and type on the page, and has BookMenu build items for two fixed actions,
 * whatever that type is.
 */
#include "readerready/KLBookWebView.h"

void KLBookWebView::setText(const QString& text, MenuType menu)
{
    menuText = text;
    menuType = menu;
}

QList<EditMenu::Item> KLBookWebView::menuItems(const std::function<void(MenuAction)>& perform)
{
    return BookMenu::items({MenuAction::Copy, MenuAction::Translate}, perform);
}
