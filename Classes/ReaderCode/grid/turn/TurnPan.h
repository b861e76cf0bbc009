#pragma once

#include "grid/turn/FlipOrientation.h"

/// What a pan asks of a drawn page. Points are in the page.
///
/// A pan towards the spine holds the page and may still take the turn back. Any other pan, and one that leaps, only
/// says which way the page is to turn by itself.
class TurnPan {
public:
    /// A page that is wider than high curls as two columns.
    TurnPan(bool curls, QSizeF page, QPointF start);

    /// Near a spine in the middle there is no telling which page is meant.
    bool isTooNearSpine() const;
    /// The first move settles the direction.
    void moveTo(QPointF finger);
    void release() { holds_ = false; }

    /// 1 forward, -1 backward; 0 before the first move.
    int step() const { return step_; }
    bool holdsPage() const { return holds_; }
    /// False when the page has not followed the finger at all.
    bool hasLifted() const { return lifted_; }
    /// Letting go now completes the turn.
    bool wantsTurn() const { return wantsTurn_; }
    bool isSteep() const;

    FlipOrientation orientation() const;
    /// Of a flat flip, in degrees.
    double angle() const { return angle_; }
    /// Where the curled corner is pulled to.
    QPointF controlPoint() const;

private:
    double spine() const;
    void follow(QPointF former);

    bool curls_;
    QSizeF page_;
    QPointF start_;
    QPointF finger_;
    /// From the spine to where the angle counts from.
    double reach_;
    int step_ = 0;
    bool holds_ = true;
    bool lifted_ = false;
    bool wantsTurn_ = true;
    double angle_ = 0;
    /// The angle at which the finger last changed its mind, or the furthest since.
    double turningPoint_ = 0;
};
