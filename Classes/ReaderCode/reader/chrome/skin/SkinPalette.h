#pragma once

#include <QColor>

class Button;
class PBCustomSegmentedControl;
class Picture;
class Slider;

/// The colours that the reader's bars, panels and lists share in the current skin, and the controls dressed in them.
struct SkinPalette {
    SkinPalette();

    /// Behind lists and pages from the web.
    QColor ground;
    /// Bars and panels.
    QColor bar;
    QColor line;
    QColor icon;
    /// Off, but can be pressed.
    QColor idle;
    QColor disabled;
    QColor accent;

    /// An icon in a bar.
    void dress(Button& button, const Picture& picture) const;
    void dress(Slider& slider) const;
    void dress(PBCustomSegmentedControl& chooser) const;
};
