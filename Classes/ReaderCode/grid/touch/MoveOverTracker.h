#pragma once

#include "ui/view/Gesture.h"

class GridRoles;

/// Tells a grid's delegate of a drag that pulls beyond the first or the last page, and how far.
class MoveOverTracker {
public:
    explicit MoveOverTracker(GridRoles& grid) : grid_(grid) {}

    void follow(const Touch& touch, Gesture::Phase phase);
    /// The rest of this drag is no pull.
    void stopTracking();

private:
    enum class Pull { None, BeforeFirst, AfterLast };

    double placeOf(QPointF pointInWindow) const;
    void pull(double way);
    void endPull();

    GridRoles& grid_;
    std::optional<double> start_;
    Pull pull_ = Pull::None;
};
