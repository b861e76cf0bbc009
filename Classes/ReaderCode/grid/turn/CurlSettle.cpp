/*
 * Carries a released corner from the finger to an end that the constructor fixes, along with its
 * path and pace. step() then hands out poses until isOver(), and the last one lies exactly on that
 * end.
 */
#include "grid/turn/CurlSettle.h"

#include <cmath>
#include <numbers>

CurlSettle::CurlSettle(const CurlPose& start, QSizeF page, bool cancel, bool bowed)
    : start_(start),
      end_(cancel ? cornerOf(start.orientation, page) : landingOf(start.orientation, page, start.columnStyle))
{
    const QPointF way = start.finger - end_;
    const double length = std::hypot(way.x(), way.y());
    // A corner that stands straight above its end has no side to swing to.
    if (bowed && std::abs(way.x()) >= 1) {
        // At right angles to the way, and upwards for a bottom corner.
        const double rise = (end_.y() > 0 ? 1 : -1) * length / 2;
        control_ = (start.finger + end_) / 2 + QPointF(rise * way.y() / way.x(), -rise);
    }
    const double share = length / page.width();
    // A straight way of 100 on a page 400 wide has a share of 0.25 and takes 12 steps; in column
    // style it takes 6.
    pace_ = (control_ || share <= 0.2 ? 0.07 : share <= 0.5 ? 0.09 : 0.12) * (start.columnStyle ? 2 : 1);
}

CurlPose CurlSettle::step()
{
    t_ = std::min(1.0, t_ + pace_);
    CurlPose pose = start_;
    if (isOver()) {
        pose.finger = end_;
    } else if (control_) {
        const double s = std::sin(t_ * std::numbers::pi / 2);
        pose.finger = (1 - s) * (1 - s) * start_.finger + 2 * s * (1 - s) * *control_ + s * s * end_;
    } else {
        pose.finger = (1 - t_) * start_.finger + t_ * end_;
    }
    return pose;
}
