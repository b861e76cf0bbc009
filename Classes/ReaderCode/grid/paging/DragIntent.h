#pragma once

#include <algorithm>
#include <cmath>

/// Whether a drag along one axis asks for the next page, for the former one, or for neither.
///
/// It asks once it has come `threshold` from its start. Going back by more than `slack` takes the wish back, and going
/// on by as much renews it.
class DragIntent {
public:
    DragIntent(double start, double threshold, double slack) : start_(start), threshold_(threshold), slack_(slack) {}

    void moveTo(double place)
    {
        const double way = std::abs(place - start_);
        const int side = way <= threshold_ ? 0 : place > start_ ? 1 : -1;
        if (side != side_) {
            side_ = side;
            wanted_ = true;
            turningPoint_ = way;
        } else if ((wanted_ ? turningPoint_ - way : way - turningPoint_) > slack_) {
            wanted_ = !wanted_;
            turningPoint_ = way;
        } else {
            turningPoint_ = wanted_ ? std::max(turningPoint_, way) : std::min(turningPoint_, way);
        }
    }

    /// 1, -1 or 0.
    int pages() const { return wanted_ ? side_ : 0; }

private:
    double start_;
    double threshold_;
    double slack_;
    int side_ = 0;
    bool wanted_ = false;
    double turningPoint_ = 0;
};
