#include "store/shelf/BSShelfView.h"

#include "store/shelf/BSBookCell.h"
#include "ui/view/Animation.h"

#include <numbers>

namespace {

constexpr double kWobbleDegrees = 2;
constexpr int kWobbles = 50;
constexpr std::chrono::milliseconds kOneWobble{250};

} // namespace

BSBookCell* BSShelfView::cellWithTag(int index) const
{
    return dynamic_cast<BSBookCell*>(cellAt(index));
}

void BSShelfView::updateProgress(double progress, int index)
{
    if (BSBookCell* cell = cellWithTag(index))
        cell->setProgress(progress);
}

void BSShelfView::startDeleteAnimation()
{
    wobbling_.renewLifetime();
    Animation::tween(
        wobbling_, {kWobbles * kOneWobble, QEasingCurve::Linear},
        [this](double share) { turnTiles(kWobbleDegrees * std::sin(2 * std::numbers::pi * kWobbles * share)); },
        [this] { turnTiles(0); });
}

void BSShelfView::stopDeleteAnimation()
{
    wobbling_.renewLifetime();
    turnTiles(0);
}

void BSShelfView::turnTiles(double degrees)
{
    for (View* tile : content()->subviews())
        tile->setAngle(degrees);
}
