#pragma once

#include "ui/view/Picture.h"
#include "ui/view/View.h"

class Spinner;
class ViewController;

/// What the reader's screens share beyond the layer. Main thread only.
namespace ViewUtil {

// ---- Brightness: that of BrightnessWindow, not of the display

/// From 0 to 1; any other level is ignored.
void setScreenBrightness(double level);
/// `absent` until a level has been stored.
double brightnessValue(double absent = 0);

// ---- Pictures

/// One pixel a point.
QImage atScaleOne(const QImage& image);
/// At scale 1, and null for a view that is in no window. A valid background colour adds a strip below, which `needMark`
/// fills with the logo and a caption.
void snapImageFromView(Owner owner, View& view, const Picture& logo, QColor logoTitleColor, QColor backgroundColor,
                       bool needMark, std::function<void(const QImage&)> take);

/// The numbers stand in the skins.
enum class IndicatorStyle { WhiteLarge = 0, White = 1, Gray = 2 };
void setIndicatorStyle(IndicatorStyle style, Spinner& indicator);

// ---- A screen that slides up over everything, for a caller that has none of its own

void addCustomWindowOpenController(std::shared_ptr<ViewController> screen);
/// False, doing nothing, for a screen that was shown in another way.
bool removeCustomWindowController(ViewController& screen, bool animated);

} // namespace ViewUtil
