#pragma once

#include "reader/section/BookMenu.h"
#include "ui/web/WebView.h"

/// The web view of a section, and the menu that goes with it.
///
/// It runs none of a book's scripts and hears no input: the reader's own script moves it and selects in it.
class NRBookWebView : public WebView {
public:
    NRBookWebView();

    NRBookWebViewMenuDelegate* menuDelegate = nullptr;

    MenuType menuType() const { return menuType_; }
    /// What the menu acts on: the tag of a highlight, or the text to look up in an encyclopedia.
    const QString& menuTypeBindString() const { return menuTypeBindString_; }
    void setMenuType(MenuType type, const QString& bindString);

    QList<EditMenu::Item> menuItems();
    bool canPerformAction(MenuAction action) const { return BookMenu::accepts(menuType_, action); }
    /// Tells the delegate, if the menu of the moment accepts the action.
    void performAction(MenuAction action);

private:
    MenuType menuType_ = MenuType::Selection;
    QString menuTypeBindString_;
};

/// A page whose menu only copies and translates.
class KLBookWebView : public WebView {
public:
    MenuType menuType = MenuType::Selection;
    QString menuText;

    void setText(const QString& text, MenuType menu);
    bool canPerformAction(MenuAction action) const { return BookMenu::accepts(menuType, action); }
    static QList<EditMenu::Item> menuItems(const std::function<void(MenuAction)>& perform);
};
