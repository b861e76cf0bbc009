#pragma once

#include "ui/controls/Label.h"

/// A line of text that can be struck through, as a price that no longer holds.
class StrikeThroughLabel : public Label {
public:
    using Label::Label;

    void setStrikeThroughEnabled(bool enabled);

protected:
    void draw(QPainter& painter) override;

private:
    bool strikeThroughEnabled_ = false;
};
