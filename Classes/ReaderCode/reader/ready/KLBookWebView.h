#pragma once

#include "reader/section/BookMenu.h"
#include "ui/web/WebView.h"

/// A page whose menu only copies and translates.
///
/// Nothing shows it yet.
class KLBookWebView : public WebView {
public:
    MenuType menuType = MenuType::Selection;
    QString menuText;

    void setText(const QString& text, MenuType menu);
    bool canPerformAction(MenuAction action) const { return BookMenu::accepts(menuType, action); }
    static QList<EditMenu::Item> menuItems(const std::function<void(MenuAction)>& perform);
};
