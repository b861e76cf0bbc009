#include "ui/lists/private/Flick.h"

#include "ui/view/Animation.h"

#include <cmath>

namespace {

/// In this many seconds the speed falls to 1/e.
constexpr double kDecay = 0.325;
/// Points a second.
constexpr double kSlowestStart = 80;
constexpr double kRestingSpeed = 12;
constexpr double kTopSpeed = 8000;

double speedOf(QPointF velocity)
{
    return std::hypot(velocity.x(), velocity.y());
}

} // namespace

bool Flick::isFastEnough(QPointF velocity)
{
    return speedOf(velocity) >= kSlowestStart;
}

void Flick::run(Owner owner, QPointF velocity, std::function<void(QPointF)> step, std::function<void()> done)
{
    velocity *= kTopSpeed / std::max(kTopSpeed, speedOf(velocity));
    const double seconds = kDecay * std::log(std::max(kSlowestStart, speedOf(velocity)) / kRestingSpeed);
    const Timing timing{std::chrono::milliseconds(qRound(seconds * 1000)), QEasingCurve::Linear};
    auto advance = [=, step = std::move(step), covered = QPointF()](double progress) mutable {
        const QPointF way = velocity * kDecay * (1 - std::exp(-progress * seconds / kDecay));
        step(way - std::exchange(covered, way));
    };
    Animation::tween(owner, timing, std::move(advance), std::move(done));
}
