#pragma once

#include <QList>

class QQuickItem;
class View;

// What is there for a person, by eye, ear or key. Much that is in the window is not: parked cells and pages, those kept
// ready behind clear glass, and whatever lies behind another screen or a question.

/// Also what can be scrolled into sight.
bool isReachable(const View& view);
/// The subviews that are, in reading order, if `around` is.
QList<View*> reachableSubviews(const View& around);

/// Its frame reaches into the window.
bool isInSight(const View& view);
/// An alert, a menu: nothing behind it can be reached until it is answered.
bool isQuestion(const View& view);

/// The view that an item is, or lies in: texts and pages have items of Qt's own inside.
View* viewAround(QQuickItem* item);
/// To the next item that takes the focus and can be reached; Qt minds only whether it is hidden.
void moveFocus(QQuickItem& from, bool forward);
