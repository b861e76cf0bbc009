#include "grid/turn/TurnPan.h"

#include <QtMath>

namespace {

constexpr double kClearOfSpine = 100;
/// Degrees in one move.
constexpr double kLeap = 80;
/// Degrees by which a finger may tremble.
constexpr double kSlack = 0.5;
/// Points in one move, below which a flat page begins to follow.
constexpr double kCalmStep = 5;

} // namespace

TurnPan::TurnPan(bool curls, QSizeF page, QPointF start)
    : curls_(curls), page_(page), start_(start), finger_(start), reach_(start.x() - spine())
{
}

double TurnPan::spine() const
{
    return curls_ && page_.width() <= page_.height() ? 0 : page_.width() / 2;
}

bool TurnPan::isTooNearSpine() const
{
    return spine() > 0 && std::abs(start_.x() - spine()) < kClearOfSpine;
}

void TurnPan::moveTo(QPointF finger)
{
    if (!holds_)
        return;
    const QPointF former = std::exchange(finger_, finger);
    if (step_ != 0)
        return follow(former);
    step_ = finger.x() <= start_.x() ? 1 : -1;
    const double reach = finger.x() - spine();
    holds_ = std::abs(reach) <= std::abs(reach_) && reach * reach_ > 0;
    reach_ = reach;
}

void TurnPan::follow(QPointF former)
{
    const double reach = finger_.x() - spine();
    const bool onItsSide = reach * step_ > 0;
    if (!curls_ && !lifted_ && onItsSide) {
        // The angle is steep at the start: a hasty finger would throw the page half open.
        const double moved = std::abs(finger_.x() - former.x());
        lifted_ = moved > 0 && moved < kCalmStep;
        reach_ = reach;
        return;
    }

    const bool beyondStart = onItsSide && std::abs(reach) > std::abs(reach_);
    if (beyondStart)
        reach_ = reach;
    const double angle = qRadiansToDegrees(std::acos(std::clamp(reach / reach_, -1.0, 1.0)));
    if (angle - angle_ > kLeap) {
        finger_ = former;
        wantsTurn_ = true;
        holds_ = false;
        return;
    }
    lifted_ = true;
    angle_ = angle;

    const double against = wantsTurn_ ? turningPoint_ - angle : angle - turningPoint_;
    if (beyondStart || against > kSlack)
        wantsTurn_ = !beyondStart && !wantsTurn_;
    if (beyondStart || against > kSlack || against < 0)
        turningPoint_ = angle;
}

bool TurnPan::isSteep() const
{
    return std::abs(finger_.y() - start_.y()) > 0.5 * std::abs(finger_.x() - start_.x());
}

FlipOrientation TurnPan::orientation() const
{
    using enum FlipOrientation;
    if (!curls_)
        return step_ > 0 ? FlipR2L : FlipL2R;
    if (finger_.y() <= start_.y())
        return step_ > 0 ? BookR2LBottom : BookL2RBottom;
    return step_ > 0 ? BookR2LTop : BookL2RTop;
}

// The point of the edge at which the pan started goes to the finger, and takes the corner along.
QPointF TurnPan::controlPoint() const
{
    const QPointF corner(page_.width(), page_.height());
    const QPointF grip(corner.x(), mirrored(start_, orientation(), page_).y());
    const QPointF way = grip - mirrored(finger_, orientation(), page_);
    const double length = std::hypot(way.x(), way.y());
    if (way.x() <= 0)
        return cornerOf(orientation(), page_);
    const QPointF axis = way / length;
    return mirrored(corner - axis * (length + axis.y() * (corner.y() - grip.y())), orientation(), page_);
}
