#pragma once

#include "ui/view/View.h"

/// The black sheet over everything that dims the screen while reading. It takes neither touches nor keys.
class BrightnessWindow : public View {
public:
    /// Made at the first call, at the stored brightness. It goes with the window.
    static BrightnessWindow* initGlobalInstance();
    static void uninitGlobalInstance();
    /// Null while there is none.
    static BrightnessWindow* existing();

    /// From 0, at which the screen can still be read, to 1, which dims nothing.
    void setLevel(double level);

private:
    BrightnessWindow();
};
