#include "reader/section/NRBookWebView.h"

#include "core/Files.h"
#include "core/Paths.h"

NRBookWebView::NRBookWebView() : WebView(Scripts::Off)
{
    userInteractionEnabled = false;
    scrollEnabled = false;
    setPageColor(Color::clear);
    addScript(QString::fromUtf8(Files::read(Paths::resources("reader/script.js")).value_or(QByteArray())));
}

void NRBookWebView::setMenuType(MenuType type, const QString& bindString)
{
    menuType_ = type;
    menuTypeBindString_ = bindString;
}

QList<EditMenu::Item> NRBookWebView::menuItems()
{
    return BookMenu::items(BookMenu::actionsShown(menuType_), [this](MenuAction action) { performAction(action); });
}

void NRBookWebView::performAction(MenuAction action)
{
    if (menuDelegate && canPerformAction(action))
        menuDelegate->menuAction(action);
}

void KLBookWebView::setText(const QString& text, MenuType menu)
{
    menuText = text;
    menuType = menu;
}

QList<EditMenu::Item> KLBookWebView::menuItems(const std::function<void(MenuAction)>& perform)
{
    return BookMenu::items({MenuAction::Copy, MenuAction::Translate}, perform);
}
