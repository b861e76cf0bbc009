/*
 * Tells whether the keyboard shows, from Qt's input method or a forced flag, and keeps views
 * hidden accordingly.
 */
#include "ui/desktop/OnScreenKeyboard.h"

#include "ui/view/View.h"

#include <QGuiApplication>
#include <QInputMethod>

namespace {
bool forced = false;
} // namespace

bool OnScreenKeyboard::isShowing()
{
    return forced || QGuiApplication::inputMethod()->isVisible();
}

void OnScreenKeyboard::showOnlyWithIt(View* view)
{
    const auto follow = [view] { view->setHidden(!isShowing()); };
    QObject::connect(QGuiApplication::inputMethod(), &QInputMethod::visibleChanged, view, follow);
    follow();
}

void OnScreenKeyboard::force(bool showing)
{
    forced = showing;
    // Qt's own state has not changed, so the signal is sent by hand to make the followers ask
    // again.
    Q_EMIT QGuiApplication::inputMethod()->visibleChanged();
}
