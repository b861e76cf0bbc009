#pragma once

#include "ui/view/View.h"

#include <QPointer>

/// In degrees.
struct Coordinate {
    double latitude = 0;
    double longitude = 0;
};

/// The world in Mercator's projection, to drag and to zoom, with views pinned to places. It needs no network.
class MapView : public View {
public:
    static constexpr double kDeepestZoom = 7;

    MapView();

    /// After every move, whoever made it.
    std::function<void()> onRegionChanged;
    /// A person has stopped zooming.
    std::function<void()> onZoomEnded;

    /// At level 1 the world is 512 points wide, and each level doubles that.
    double zoomLevel() const { return zoom_; }
    void setRegion(Coordinate centre, double zoomLevel);
    QPointF pointFor(Coordinate place) const;

    /// Keeps the centre of `pin` at `offset` from the place, until the pin is removed or deleted.
    void addPin(View* pin, Coordinate place, QPointF offset = {});

    bool wheel(const Wheel& wheel) override;

protected:
    void draw(QPainter& painter) override;
    void layoutSubviews() override;

private:
    struct Pin {
        QPointer<View> view;
        Coordinate place;
        QPointF offset;
    };

    double worldSize() const;
    QTransform worldToView() const;
    void zoomBy(double factor, QPointF around);
    void moveTo(QPointF centre);

    /// On a world of the size 1 × 1.
    QPointF centre_{0.5, 0.5};
    double zoom_ = 1;
    std::vector<Pin> pins_;
    Timer zoomRest_;
};
