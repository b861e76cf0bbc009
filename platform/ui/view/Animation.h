#pragma once

#include "core/Lifetime.h"

#include <QEasingCurve>

#include <chrono>
#include <functional>

struct Timing {
    std::chrono::milliseconds duration;
    QEasingCurve::Type curve = QEasingCurve::InOutQuad;
    std::chrono::milliseconds delay{0};
};

/// Nothing bounces, and nothing loops except the waiting ring.
namespace Motion {
inline constexpr Timing arrive{std::chrono::milliseconds(300), QEasingCurve::OutCubic};
inline constexpr Timing leave{std::chrono::milliseconds(200), QEasingCurve::InQuad};
inline constexpr Timing move{std::chrono::milliseconds(300), QEasingCurve::InOutQuad};
inline constexpr Timing flip{std::chrono::milliseconds(150), QEasingCurve::OutQuad};
inline constexpr Timing fade{std::chrono::milliseconds(600), QEasingCurve::Linear};
} // namespace Motion

namespace Animation {

/// `finished` is false when a property was set anew before the end.
using Completion = std::function<void(bool finished)>;

/// Runs `changes` at once; every frame, centre, alpha, zoom, angle and flip that it sets moves there from where it is
/// now. The completion always comes, later, unless the owner has gone.
void run(Owner owner, Timing timing, const std::function<void()>& changes, Completion completion = {});
/// `run` when `animated`; otherwise the changes and the completion happen inside the call.
void runIf(bool animated, Owner owner, Timing timing, const std::function<void()>& changes, Completion completion = {});
/// Runs `changes` at once and without motion, even from inside `run`.
void without(const std::function<void()>& changes);

/// Calls `step` with the eased progress from 0 to 1. To stop it, end or renew the owner's lifetime.
void tween(Owner owner, Timing timing, std::function<void(double progress)> step, std::function<void()> done = {});

bool isIdle();
/// Tests let time run faster.
void setSpeed(double factor);

} // namespace Animation
