#pragma once

#include "ui/view/View.h"

/// All that slides aside for the contents. It turns pages for the keys and the wheel that nothing in it has taken.
class PageArea : public View {
public:
    /// The page before (-1) or the next (1).
    std::function<void(int step)> onTurn;

    bool keyPressed(const QKeyEvent& key) override;
    /// A page for each notch of a wheel, and for each stroke on a touchpad however far it goes.
    bool wheel(const Wheel& wheel) override;

private:
    double wheelWay_ = 0;
    quint64 lastWheelTime_ = 0;
    bool strokeHasTurned_ = false;
};
