/*
 * Swings the shelf's tiles to and fro on a sine curve, 50 times in 12.5 seconds, and sets them
 * straight at the end.
 */
#include "storeready/DeleteAnimation.h"

#include "store/shelf/BSShelfView.h"
#include "ui/view/Animation.h"

#include <numbers>

namespace {

constexpr double kWobbleDegrees = 2;
constexpr int kWobbles = 50;
constexpr std::chrono::milliseconds kOneWobble{250};

} // namespace

void DeleteAnimation::startDeleteAnimation()
{
    // Renewing the lifetime drops a tween still running, so two never turn the same tiles.
    wobbling_.renewLifetime();
    Animation::tween(
        wobbling_, {kWobbles * kOneWobble, QEasingCurve::Linear},
        [this](double share) { turnTiles(kWobbleDegrees * std::sin(2 * std::numbers::pi * kWobbles * share)); },
        [this] { turnTiles(0); });
}

void DeleteAnimation::stopDeleteAnimation()
{
    wobbling_.renewLifetime();
    turnTiles(0);
}

void DeleteAnimation::turnTiles(double degrees)
{
    for (View* tile : shelf_.content()->subviews())
        tile->setAngle(degrees);
}
