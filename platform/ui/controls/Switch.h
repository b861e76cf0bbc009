/*
 * Declares a switch that reports from activate() but not from setOn(), so code may correct the
 * state inside onChanged without being called again.
 */
#pragma once

#include "ui/controls/Control.h"

/// On or off; 42 × 25.
class Switch : public Control {
public:
    explicit Switch(bool on = false);

    /// Only a person's changes are reported.
    std::function<void(bool on)> onChanged;

    bool isOn() const { return on_; }
    void setOn(bool on, bool animated = false);
    void setTint(const Tint& tint);

    void activate() override;
    QAccessible::State accessibleState() const override;

protected:
    void draw(QPainter& painter) override;

private:
    Tint tint_;
    bool on_;
    // 0 is off and 1 is on; values between belong to a slide, when on_ already holds its goal.
    double knob_;
    Lifetime sliding_;
};
