/*
 * Dims the window with one black view whose opacity follows the brightness level.
 * ViewUtil::setScreenBrightness() reaches it through existing() and keeps the stored level in
 * step.
 */
#include "readerchrome/util/BrightnessWindow.h"

#include "readerchrome/util/ViewUtil.h"
#include "ui/screens/Window.h"

namespace {

constexpr double kDarkestAlpha = 0.7;

// Becomes null by itself when the window destroys the view.
QPointer<BrightnessWindow> instance;

} // namespace

BrightnessWindow::BrightnessWindow()
{
    userInteractionEnabled = false;
    setBackgroundColor(Color::black);
    setAlpha(0);
}

BrightnessWindow* BrightnessWindow::initGlobalInstance()
{
    if (!instance && Window::shared()) {
        instance = new BrightnessWindow;
        Window::shared()->layer(Window::Layer::Dimming)->addSubview(instance);
        instance->fillSuperview();
        // Has to follow the assignment to instance, through which the level gets back to this
        // view. With nothing stored, 1 is applied and stored.
        ViewUtil::setScreenBrightness(ViewUtil::brightnessValue(1));
    }
    return instance;
}

void BrightnessWindow::uninitGlobalInstance()
{
    if (instance)
        std::exchange(instance, nullptr)->dispose();
}

BrightnessWindow* BrightnessWindow::existing()
{
    return instance;
}

void BrightnessWindow::setLevel(double level)
{
    // Level 0 gives an opacity of 0.7, 0.5 gives 0.35 and 1 gives 0. The range is checked by the
    // caller.
    setAlpha((1 - level) * kDarkestAlpha);
}
