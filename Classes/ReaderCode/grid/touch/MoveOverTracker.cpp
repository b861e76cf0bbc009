/*
 * Measures a drag along the grid's axis from the place where it started. Beyond the bounce length,
 * with the scroll view at its first or last offset, it becomes a pull, and later changes report
 * the distance. The pull ends when the finger is back at the start or the drag is over, and the
 * delegate hears the end that matches the beginning.
 */
#include "grid/touch/MoveOverTracker.h"

#include "grid/GridRoles.h"

void MoveOverTracker::follow(const Touch& touch, Gesture::Phase phase)
{
    if (phase == Gesture::Phase::Began)
        start_ = placeOf(touch.start);
    else if (phase != Gesture::Phase::Changed)
        stopTracking();
    else if (start_)
        pull(placeOf(touch.position) - *start_);
}

void MoveOverTracker::stopTracking()
{
    start_.reset();
    endPull();
}

double MoveOverTracker::placeOf(QPointF point) const
{
    return grid_.layout.along(grid_.view.useWindowCoordination ? point : grid_.view.mapFromScene(point));
}

void MoveOverTracker::pull(double way)
{
    GridView& view = grid_.view;
    GridViewProtocol& delegate = grid_.delegate();
    const double offset = grid_.layout.along(grid_.scroll.contentOffset());
    // With a bounce length of 40, a pull begins above 40 but lasts down to 0, so a finger
    // trembling at the limit does not begin it again and again. The change that begins it reports
    // no distance yet.
    if (pull_ == Pull::BeforeFirst && way > 0) {
        delegate.movePageOverBeginOnGridViewWithDistance(view, way);
    } else if (pull_ == Pull::AfterLast && way < 0) {
        delegate.movePageOverEndOnGridViewWithDistance(view, -way);
    } else if (pull_ != Pull::None) {
        endPull();
    } else if (way > view.bouncesLen && offset <= 0) {
        pull_ = Pull::BeforeFirst;
        delegate.movePageOverBeginOnGridView(view);
        delegate.startMovePageOverBeginOnGridView(view);
    } else if (way < -view.bouncesLen && offset >= grid_.layout.along(grid_.scroll.maximumOffset())) {
        pull_ = Pull::AfterLast;
        delegate.movePageOverEndOnGridView(view);
        delegate.startMovePageOverEndOnGridView(view);
    }
}

void MoveOverTracker::endPull()
{
    const Pull ended = std::exchange(pull_, Pull::None);
    if (ended == Pull::BeforeFirst)
        grid_.delegate().endMovePageOverBeginOnGridView(grid_.view);
    else if (ended == Pull::AfterLast)
        grid_.delegate().endMovePageOverEndOnGridView(grid_.view);
}
