#pragma once

#include "ui/controls/Control.h"

struct KLPronouncePoint;

/// A flag on a pin, blue while it is selected, with a badge that counts the recordings if it stands for several.
class PinView : public Control {
public:
    explicit PinView(const KLPronouncePoint& point);

protected:
    void draw(QPainter& painter) override;

private:
    const QString imageName_;
};
