#pragma once

#include <QTransform>

class QWindow;

/// Where an input method shows its candidates. Qt's module for IBus tells it the cursor's place in points, where it
/// wants the screen's pixels, so with any scale but 1 they would stand far from the text. Other modules do it right.
namespace CandidatePlace {

/// To be called when there is a window. Does nothing a second time, nor with another input method.
void correct();
/// Takes a place in `window` to where that module must believe it to be.
QTransform inPixels(const QWindow& window);

} // namespace CandidatePlace
