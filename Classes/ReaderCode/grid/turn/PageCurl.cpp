/*
 * Works out where the points of a page go when its corner is rolled up. The constructor turns the
 * finger into an axis, a lift line and a radius; the other methods measure points by their depth
 * along that axis. between() cuts the flat page into bands of depth, and placeOf() and heightOf()
 * tell where their points end up.
 */
#include "grid/turn/PageCurl.h"

#include <cmath>
#include <numbers>

using std::numbers::pi;

namespace {

/// How far the corner runs ahead of the finger.
constexpr double kOverhang = 50;
constexpr double kSmallest = 0.01;

} // namespace

PageCurl::PageCurl(QSizeF page, QPointF finger, bool columnStyle) : page_(page), corner_(page.width(), page.height())
{
    // At least kSmallest, so that the distance is not 0 when it divides below.
    const QPointF way(std::max(kSmallest, corner_.x() - finger.x()), std::abs(corner_.y() - finger.y()));
    const double distance = std::hypot(way.x(), way.y());
    axis_ = way / distance;
    // The page is bound: its lift line never passes the foot of the spine.
    lift_ = std::min(distance, page.width() / (columnStyle ? 2 : 1) * axis_.x());
    // With the finger 300 straight to the left on a single page 400 wide, the lift is 300 and the
    // radius 250 / pi. The corner then moves by 2 * 300 - 250 = 350, which is kOverhang ahead of
    // the finger.
    radius_ = std::max({(2 * lift_ - distance - kOverhang) / pi, lift_ * axis_.y() / pi, kSmallest});
}

double PageCurl::depthOf(QPointF point) const
{
    return QPointF::dotProduct(point - corner_, axis_) + lift_;
}

double PageCurl::angleAt(double depth) const
{
    return std::clamp(depth / radius_, 0.0, pi);
}

QPointF PageCurl::placeOf(QPointF point) const
{
    const double depth = depthOf(point);
    if (depth <= 0)
        return point;
    // Up to half a turn the point follows the cylinder; any further length runs back flat on top
    // of it.
    const double rolled = radius_ * std::sin(angleAt(depth)) - std::max(0.0, depth - pi * radius_);
    return point + axis_ * (rolled - depth);
}

double PageCurl::heightOf(QPointF point) const
{
    return radius_ * (1 - std::cos(angleAt(depthOf(point))));
}

PageCurl::Polygon PageCurl::between(double from, double to) const
{
    return cut(cut({{0, 0}, {page_.width(), 0}, corner_, {0, page_.height()}}, from, 1), to, -1);
}

PageCurl::Polygon PageCurl::cut(const Polygon& polygon, double depth, int sideToKeep) const
{
    Polygon kept;
    for (size_t index = 0; index < polygon.size(); ++index) {
        const QPointF here = polygon[index];
        const QPointF next = polygon[(index + 1) % polygon.size()];
        const double hereBeyond = (depthOf(here) - depth) * sideToKeep;
        const double nextBeyond = (depthOf(next) - depth) * sideToKeep;
        if (hereBeyond >= 0)
            kept.push_back(here);
        // The two lie on different sides, so the divisor cannot be 0.
        if ((hereBeyond >= 0) != (nextBeyond >= 0))
            kept.push_back(here + (next - here) * hereBeyond / (hereBeyond - nextBeyond));
    }
    return kept;
}
