#pragma once

#include <QByteArray>

class QQuickWindow;

/// Where, and how large, the window is drawn.
namespace Desktop {

/// Before anything notes the variables for a program that follows: the scale that fits this screen is not for that one.
void takeFittingScale();

/// Before the application object exists. True when there is no display and the window will be drawn off the screen.
bool chooseDisplay();

/// On a screen that is too small for the chosen scale, starts the program anew with a smaller one and the start token.
void restartIfTooLarge(char** argv, const QByteArray& startToken);

/// Once the window has stopped changing, saves its picture, prints where, and ends the app.
void savePictureAndQuit(QQuickWindow& window);

} // namespace Desktop
