#pragma once

#include "ui/controls/Control.h"

/// A value from 0 to 1.
class Slider : public Control {
public:
    Slider();

    /// Only a person's changes are reported: each step, and then the end of the drag.
    std::function<void(double value)> onChanged;
    std::function<void(double value)> onReleased;

    double value() const { return value_; }
    void setValue(double value);
    void setTint(const Tint& tint);

    QString accessibleValue() const override;

protected:
    void draw(QPainter& painter) override;
    void layoutSubviews() override;
    void keyPressEvent(QKeyEvent* event) override;

private:
    void slideTo(double value);
    double valueAt(const Touch& touch) const;

    View* thumb_;
    Tint tint_;
    double value_ = 0;
    /// From the touch to the thumb that it holds.
    double grip_ = 0;
};
