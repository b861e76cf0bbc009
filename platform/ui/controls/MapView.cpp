#include "ui/controls/MapView.h"

#include "core/Files.h"
#include "core/Json.h"
#include "core/Paths.h"

#include <QPainter>
#include <QtMath>

namespace {

QPointF projected(Coordinate place)
{
    const double latitude = qDegreesToRadians(std::clamp(place.latitude, -85.0, 85.0));
    return {place.longitude / 360 + 0.5, 0.5 - std::asinh(std::tan(latitude)) / (2 * M_PI)};
}

QPainterPath readLand()
{
    QPainterPath land;
    for (const QJsonValue& ring : Json::parse(Files::read(Paths::resources("world.json")).value_or("")).toArray()) {
        const QJsonArray degrees = ring.toArray();
        QPolygonF coast;
        for (qsizetype index = 0; index + 1 < degrees.size(); index += 2)
            coast.append(projected({degrees[index + 1].toDouble(), degrees[index].toDouble()}));
        land.addPolygon(coast);
        // What reaches past the date line shows at the other edge.
        if (const QRectF box = coast.boundingRect(); box.left() < 0 || box.right() > 1)
            land.addPolygon(coast.translated(box.left() < 0 ? 1 : -1, 0));
    }
    return land;
}

} // namespace

MapView::MapView()
{
    setDrawsContent(true);
    setClipsToBounds(true);
    setBackgroundColor(Color::water);
    setAccessibleRole(QAccessible::Graphic);
    setAccessibleName("地图");
    addGesture<PanGesture>(PanGesture::Axis::Any, [this](const PanGesture& pan, Gesture::Phase) {
        moveTo(centre_ - pan.step() / worldSize());
    });
    addGesture<PinchGesture>([this](double factor, QPointF around) { zoomBy(factor, around); })->exclusive = false;
}

double MapView::worldSize() const
{
    return 256 * std::exp2(zoom_);
}

QTransform MapView::worldToView() const
{
    return QTransform()
        .translate(width() / 2, height() / 2)
        .scale(worldSize(), worldSize())
        .translate(-centre_.x(), -centre_.y());
}

QPointF MapView::pointFor(Coordinate place) const
{
    return worldToView().map(projected(place));
}

void MapView::setRegion(Coordinate centre, double zoomLevel)
{
    zoom_ = std::clamp(zoomLevel, 1.0, kDeepestZoom);
    moveTo(projected(centre));
}

void MapView::addPin(View* pin, Coordinate place, QPointF offset)
{
    addSubview(pin);
    pins_.push_back({pin, place, offset});
    setNeedsLayout();
}

bool MapView::wheel(const Wheel& wheel)
{
    zoomBy(std::exp(-wheel.distance.y() / 200), mapFromScene(wheel.position));
    return true;
}

void MapView::zoomBy(double factor, QPointF around)
{
    const QPointF held = worldToView().inverted().map(around);
    zoom_ = std::clamp(zoom_ + std::log2(factor), 1.0, kDeepestZoom);
    moveTo(held - (around - bounds().center()) / worldSize());
    zoomRest_.start(std::chrono::milliseconds(200), [this] {
        if (onZoomEnded)
            onZoomEnded();
    });
}

void MapView::moveTo(QPointF centre)
{
    const auto kept = [this](double place, double length) {
        const double half = std::min(0.5, length / 2 / worldSize());
        return std::clamp(place, half, 1 - half);
    };
    centre_ = {kept(centre.x(), width()), kept(centre.y(), height())};
    setNeedsDisplay();
    setNeedsLayout();
    if (onRegionChanged)
        onRegionChanged();
}

void MapView::layoutSubviews()
{
    std::erase_if(pins_, [this](const Pin& pin) { return !pin.view || pin.view->superview() != this; });
    for (const Pin& pin : pins_)
        pin.view->setCenter(pointFor(pin.place) + pin.offset);
}

void MapView::draw(QPainter& painter)
{
    static const QPainterPath land = readLand();
    painter.setPen(QPen(Color::drawing, Metric::hairline()));
    painter.setBrush(Color::land);
    painter.drawPath(worldToView().map(land));
}
