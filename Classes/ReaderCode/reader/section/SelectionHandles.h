#pragma once

#include "ui/view/Gesture.h"
#include "ui/view/View.h"

/// The two pins at the ends of a selection, by which either end is moved. Every other touch goes through.
class SelectionHandles : public View {
public:
    enum class End { Start, Finish };
    /// How far their heads stand above and below the text.
    static constexpr double kHead = 9;

    SelectionHandles();

    /// With the place in the text, in the window, to which that end has been moved.
    std::function<void(Gesture::Phase, End, QPointF)> onMove;

    /// Before the first and behind the last of `lines`, which are in the window.
    void placeAt(const QList<QRectF>& lines);

private:
    class Pin;

    Pin* start_;
    Pin* finish_;
};
