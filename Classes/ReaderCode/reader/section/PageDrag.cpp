#include "reader/section/PageDrag.h"

#include <cmath>

namespace {

constexpr double kChangeOfMind = 5;

} // namespace

void PageDrag::moveTo(double way)
{
    const double distance = std::abs(way);
    const int direction = distance <= threshold_ ? 0 : way > 0 ? 1 : -1;
    if (direction != direction_) {
        direction_ = direction;
        needFlipPage_ = true;
        topPoint_ = distance;
        return;
    }
    const double onward = needFlipPage_ ? distance - topPoint_ : topPoint_ - distance;
    if (onward < -kChangeOfMind)
        needFlipPage_ = !needFlipPage_;
    if (onward < -kChangeOfMind || onward > 0)
        topPoint_ = distance;
}
