#pragma once

#include <QJsonValue>
#include <QPointer>

class DictResultWebView;

/// Reads and presses what the pages of the screen in front show. A page is named as screen readers name it.
namespace pages {

/// Waits until the page is drawn, in sight or not.
DictResultWebView* waitFor(const QString& name);
QJsonValue evaluate(DictResultWebView* page, const QString& script);
QString text(const QString& name);
/// Throws, failing the test, when the page never comes to hold `part`.
void waitForText(const QString& name, const QString& part);
/// Scrolls the first element that matches into sight and clicks it with the mouse.
void tap(const QString& name, const QString& selector);

/// The web views that the screen in front has made.
QList<QPointer<QObject>> webViews();

} // namespace pages
