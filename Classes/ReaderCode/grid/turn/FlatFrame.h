#pragma once

#include "grid/turn/FlipOrientation.h"
#include "grid/turn/TurnFrame.h"

/// Half of a page that swings about the middle as a stiff sheet, followed by the pages that the turn passes over.
struct FlatPose {
    static constexpr int kMostPagesPassed = 7;

    FlipOrientation orientation = FlipOrientation::FlipL2R;
    /// Degrees, of the leading sheet. The others lag behind, so it runs on beyond the angle at which a sheet stops.
    float rota = 0;
    /// That angle: above 180 while a sheet overshoots.
    float rotaMax = 180;
    int pagePass = 1;

    /// Degrees by which the last sheet lags.
    float lag() const;
    /// 0 while the page lies flat, 1 once the last sheet has landed.
    double progress() const { return std::clamp(rota / (180.0 + lag()), 0.0, 1.0); }
};

TurnFrame flatFrame(const FlatPose& pose, QSizeF page, bool shadows);
