#pragma once

#include "grid/turn/FlipOrientation.h"
#include "grid/turn/TurnFrame.h"

/// A page curled from one of its corners to a finger.
struct CurlPose {
    FlipOrientation orientation = FlipOrientation::BookR2LBottom;
    QPointF finger;
    /// The pictures hold two pages side by side, bound in the middle.
    bool columnStyle = false;

    /// 0 while the page lies flat, 1 once it has turned.
    double progress(QSizeF page) const;
};

/// `paper` is the colour of the page's back.
TurnFrame curlFrame(const CurlPose& pose, QSizeF page, QColor paper, bool shadows);
