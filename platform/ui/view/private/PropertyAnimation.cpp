#include "ui/view/private/PropertyAnimation.h"

namespace {
PropertyAnimation* current = nullptr;
} // namespace

PropertyAnimation* PropertyAnimation::gathering()
{
    return current;
}

void PropertyAnimation::gatherNothing(const std::function<void()>& changes)
{
    PropertyAnimation* outer = std::exchange(current, nullptr);
    changes();
    current = outer;
}

void PropertyAnimation::gather(const std::function<void()>& changes)
{
    PropertyAnimation* outer = std::exchange(current, this);
    changes();
    current = outer;
}

void PropertyAnimation::add(View* view, View::Property property, const QRectF& target)
{
    View::Flight& flight = view->flights_[property];
    if (flight.animation != number_)
        tracks_.push_back({view, property, view->presented(property)});
    flight = {target, number_};
}

bool PropertyAnimation::stillMoves(const Track& track) const
{
    return track.view && track.view->flights_[track.property].animation == number_;
}

void PropertyAnimation::show(double progress)
{
    for (const Track& track : tracks_) {
        if (!stillMoves(track))
            continue;
        const QRectF from = track.from;
        const QRectF to = track.view->flights_[track.property].target;
        track.view->present(track.property, {from.topLeft() + (to.topLeft() - from.topLeft()) * progress,
                                             from.size() + (to.size() - from.size()) * progress});
    }
}

bool PropertyAnimation::land()
{
    bool whole = true;
    for (const Track& track : std::exchange(tracks_, {})) {
        if (stillMoves(track))
            track.view->present(track.property, std::exchange(track.view->flights_[track.property], {}).target);
        else
            whole = false;
    }
    return whole;
}
