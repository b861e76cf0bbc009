#pragma once

#include "grid/turn/FlatFrame.h"

#include <functional>

/// The swing of a flat flip that goes on by itself.
class FlatSettle {
public:
    static FlatSettle finishing(const FlatPose& start);
    static FlatSettle cancelling(const FlatPose& start);
    /// Rises to `rota` first, as a page does that has no other behind it.
    static FlatSettle cancellingAfter(const FlatPose& start, float rota);

    /// The pose of the next of sixty steps a second.
    FlatPose step();
    bool isOver() const { return leg_ == legs_.size(); }

private:
    /// A movement in one direction.
    struct Leg {
        float to;
        /// Degrees a step, at an angle.
        std::function<double(double rota)> pace;
        float rotaMax = 180;
    };

    FlatSettle(const FlatPose& start, std::vector<Leg> legs) : pose_(start), legs_(std::move(legs)) {}
    static FlatSettle bouncing(const FlatPose& start);

    FlatPose pose_;
    std::vector<Leg> legs_;
    size_t leg_ = 0;
};
