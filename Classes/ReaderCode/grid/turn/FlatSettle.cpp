/*
 * Plays a flat turn as a chain of legs, each with a target angle and a pace that depends on the
 * current angle. The factories choose the legs, and step() moves the leading sheet along them
 * until isOver(). The targets of a finishing turn include the lag, so that the last sheet gets to
 * lie flat too.
 */
#include "grid/turn/FlatSettle.h"

namespace {

constexpr float kOvershoot = 200;
constexpr float kRebound = 162;

double speedOf(const FlatPose& pose)
{
    return pose.pagePass > 1 ? 20 : 12;
}

/// Quick off the page, slow in landing.
auto rising(double speed)
{
    return [speed](double rota) {
        // The first limit above the angle counts, so they must ascend. At speed 12 a page leaves
        // at 9.6 degrees a step and lands at 3.6.
        for (const auto& [below, factor] :
             {std::pair{10, 0.8}, {30, 1.2}, {70, 1.4}, {90, 1.0}, {120, 0.8}, {150, 0.6}}) {
            if (rota < below)
                return speed * factor;
        }
        return speed * 0.3;
    };
}

auto falling(double speed)
{
    return [speed](double rota) { return rota > 170 ? -speed * 0.4 : -rising(speed)(180 - rota); };
}

} // namespace

FlatSettle FlatSettle::finishing(const FlatPose& start)
{
    if (start.orientation == FlipOrientation::FlipU2DPhysics)
        return bouncing(start);
    return {start, {{180 + start.lag(), rising(speedOf(start))}}};
}

FlatSettle FlatSettle::cancelling(const FlatPose& start)
{
    return {start, {{0, falling(speedOf(start))}}};
}

FlatSettle FlatSettle::cancellingAfter(const FlatPose& start, float rota)
{
    return {start, {{rota, rising(speedOf(start))}, {0, falling(speedOf(start) / 3)}}};
}

FlatSettle FlatSettle::bouncing(const FlatPose& start)
{
    const float lag = start.lag();
    // The speed is a parabola over the share of the leg that lies behind.
    const auto leg = [](float from, float to, double speed, double linear, double square, float rotaMax) {
        const auto pace = [=](double rota) {
            const double share = std::clamp((rota - from) / (to - from), 0.0, 1.0);
            // The 0.5 keeps a leg from standing still at its start: the first one goes from 7.5 to
            // 12 degrees a step.
            return speed * (0.5 + linear * share + square * share * share);
        };
        return Leg{to, pace, rotaMax};
    };
    return {start,
            {leg(0, kOvershoot + lag, 15, 0.7, -0.4, kOvershoot),
             leg(kOvershoot + lag, kRebound + lag, -5, 1, -1.2, kOvershoot),
             leg(kRebound + lag, 180 + lag, 2.5, 0.7, 0, 180)}};
}

FlatPose FlatSettle::step()
{
    // Must not be reached once isOver(), as there is no leg left to read.
    const Leg& leg = legs_[leg_];
    const double pace = leg.pace(pose_.rota);
    pose_.rotaMax = leg.rotaMax;
    pose_.rota = float(pose_.rota + pace);
    if (pace > 0 ? pose_.rota >= leg.to : pose_.rota <= leg.to) {
        // An overrun is cut off, so that the next leg starts exactly where this one ends.
        pose_.rota = leg.to;
        ++leg_;
    }
    return pose_;
}
