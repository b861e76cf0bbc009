#pragma once

#include "grid/turn/FlipOrientation.h"

#include <vector>

/// The shape of a page whose bottom right corner is rolled over a cylinder that lies on it.
///
/// The page leaves its plane along the lift line. A point's depth is its distance beyond that line, towards the corner.
class PageCurl {
public:
    using Polygon = std::vector<QPointF>;

    /// In column style only the right half is a page. The finger must lie between `landingOf` and `cornerOf`.
    PageCurl(QSizeF page, QPointF finger, bool columnStyle);

    double radius() const { return radius_; }
    /// The depth of the corner.
    double lift() const { return lift_; }
    double depthOf(QPointF point) const;
    /// How far round the cylinder the page has gone: 0 where it lifts, π where it lies on its back.
    double angleAt(double depth) const;

    /// Where a point of the flat page has got to, and how high above the others.
    QPointF placeOf(QPointF point) const;
    double heightOf(QPointF point) const;

    /// The part of the flat page between two depths; convex, and perhaps empty.
    Polygon between(double from, double to) const;

private:
    Polygon cut(const Polygon& polygon, double depth, int sideToKeep) const;

    QSizeF page_;
    QPointF corner_;
    /// From the finger to the corner, of length 1.
    QPointF axis_;
    double lift_;
    double radius_;
};
