#pragma once

#include "ui/view/View.h"

class Control;
class ImageMosaic;
class MapTiles;

/// In degrees.
struct Coordinate {
    double latitude = 0;
    double longitude = 0;
};

/// The world in Mercator's projection, to drag and to zoom, with pins to choose from. It needs no network.
class MapView : public View {
public:
    static constexpr double kWidestZoom = 1;
    static constexpr double kDeepestZoom = 7;

    MapView();
    ~MapView() override;

    /// After every move, whoever made it.
    std::function<void()> onRegionChanged;
    /// A person has stopped zooming, or an animation has arrived at another level.
    std::function<void()> onZoomEnded;
    /// A person has tapped a pin, which selects it, or the map beside the pins, which selects none.
    std::function<void()> onTapped;

    /// At level 1 the world is 512 points wide, and each level doubles that.
    double zoomLevel() const { return zoom_; }
    void setRegion(Coordinate centre, double zoomLevel, bool animated = false);
    QPointF pointFor(Coordinate place) const;
    /// From the corner of the world, at this zoom level: it does not change while the map is dragged.
    QPointF worldPointFor(Coordinate place) const;

    /// Replaces the pins, with none selected. `makePin` is asked when one first comes into sight; the middle of the
    /// control's lower edge stands on the place.
    void setPins(const QList<Coordinate>& places, std::function<Control*(int pin)> makePin);
    std::optional<int> selectedPin() const { return selected_; }
    void selectPin(std::optional<int> pin);

    bool touchBegan(const Touch& touch) override;
    bool wheel(const Wheel& wheel) override;

protected:
    void layoutSubviews() override;

private:
    struct Pin {
        QPointF place;
        Control* view = nullptr;
    };

    double worldSize() const;
    QPointF pointAt(QPointF projected) const;
    QPointF projectedAt(QPointF point) const;
    void followPan(const PanGesture& pan, Gesture::Phase phase);
    void zoomBy(double factor, QPointF around);
    void glideTo(QPointF centre, double zoomLevel);
    void moveTo(QPointF centre, double zoomLevel);
    void zoomDidEnd();
    void makePinView(int pin);
    void tap(std::optional<int> pin);

    /// On a world of the size 1 × 1, as the pins' places are.
    QPointF centre_{0.5, 0.5};
    double zoom_ = kWidestZoom;
    ImageMosaic* ground_;
    std::unique_ptr<MapTiles> tiles_;
    std::vector<Pin> pins_;
    std::function<Control*(int)> makePin_;
    std::optional<int> selected_;
    Timer zoomRest_;
    /// Of the flick or the animation that is under way.
    Lifetime motion_;
};
