#pragma once

#include "grid/turn/CurlFrame.h"

#include <optional>

/// The way of a curled corner that has been let go: on to where it lands, or back to where it lay.
class CurlSettle {
public:
    /// `bowed` swings the corner through the air; otherwise it goes straight.
    CurlSettle(const CurlPose& start, QSizeF page, bool cancel, bool bowed);

    /// The pose of the next of sixty steps a second.
    CurlPose step();
    bool isOver() const { return t_ >= 1; }

private:
    CurlPose start_;
    QPointF end_;
    std::optional<QPointF> control_;
    double pace_;
    double t_ = 0;
};
