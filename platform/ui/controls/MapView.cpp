/*
 * Keeps a centre on a 1 × 1 world and a zoom level, and derives all positions on screen from the
 * two. Drags, flicks, pinches, the wheel and animations end in `moveTo`, which brings the centre
 * into range, asks for layout and reports the move; `layoutSubviews` then fetches the ground and
 * places the pins. `motion_` belongs to the flick or animation under way, and each new movement
 * renews it to stop the former one.
 */
#include "ui/controls/MapView.h"

#include "ui/controls/Control.h"
#include "ui/controls/private/MapTiles.h"
#include "ui/lists/private/Flick.h"
#include "ui/view/Animation.h"

namespace {

// A person's zoom counts as ended when no further step has come for this long.
constexpr std::chrono::milliseconds kZoomRest{200};
/// No pin reaches further than this from its place.
constexpr double kPinReach = 64;

/// East and west, the shorter way round.
QPointF wayBetween(QPointF from, QPointF to)
{
    // From 0.9 to 0.1 the difference of -0.8 becomes 0.2, across the world's edge. North and south
    // do not wrap.
    return {std::remainder(to.x() - from.x(), 1.0), to.y() - from.y()};
}

} // namespace

MapView::MapView() : ground_(add<ImageMosaic>()), tiles_(std::make_unique<MapTiles>([this] { setNeedsLayout(); }))
{
    ground_->fillSuperview();
    setClipsToBounds(true);
    setBackgroundColor(Color::water);
    setAccessibleRole(QAccessible::Graphic);
    setAccessibleName("地图");
    addGesture<PanGesture>(PanGesture::Axis::Any,
                           [this](const PanGesture& pan, Gesture::Phase phase) { followPan(pan, phase); });
    addGesture<PinchGesture>([this](double factor, QPointF around) { zoomBy(factor, around); })->exclusive = false;
    addGesture<TapGesture>([this] { tap({}); });
}

MapView::~MapView() = default;

double MapView::worldSize() const
{
    return MapTiles::kSide * std::exp2(zoom_);
}

QPointF MapView::pointAt(QPointF projected) const
{
    return bounds().center() + wayBetween(centre_, projected) * worldSize();
}

QPointF MapView::projectedAt(QPointF point) const
{
    // Beyond the world's edge x leaves the range from 0 to 1; `moveTo` folds it back.
    return centre_ + (point - bounds().center()) / worldSize();
}

QPointF MapView::pointFor(Coordinate place) const
{
    return pointAt(MapTiles::projected(place));
}

QPointF MapView::worldPointFor(Coordinate place) const
{
    return MapTiles::projected(place) * worldSize();
}

// ---- Moving

void MapView::setRegion(Coordinate centre, double zoomLevel, bool animated)
{
    motion_.renewLifetime();
    zoomLevel = std::clamp(zoomLevel, kWidestZoom, kDeepestZoom);
    animated ? glideTo(MapTiles::projected(centre), zoomLevel) : moveTo(MapTiles::projected(centre), zoomLevel);
}

void MapView::glideTo(QPointF centre, double zoomLevel)
{
    Animation::tween(
        motion_, Motion::move,
        [this, start = centre_, way = wayBetween(centre_, centre), from = zoom_, zoomLevel](double progress) {
            // It ends like a person's zoom, so that it ends even if a touch cuts it short.
            if (from != zoomLevel)
                zoomRest_.start(progress < 1 ? kZoomRest : std::chrono::milliseconds(0), [this] { zoomDidEnd(); });
            // Each step is reckoned from the start, so no error adds up. A way across the edge may
            // reach 0.9 + 0.2 = 1.1, which `moveTo` folds to 0.1.
            moveTo(start + way * progress, std::lerp(from, zoomLevel, progress));
        });
}

bool MapView::touchBegan(const Touch&)
{
    motion_.renewLifetime();
    return true;
}

void MapView::followPan(const PanGesture& pan, Gesture::Phase phase)
{
    // Subtracted, because the centre moves against the finger: at level 1, a drag of 128 points to
    // the right moves it 128 / 512 = 0.25 west.
    const auto moveBy = [this](QPointF step) { moveTo(centre_ - step / worldSize(), zoom_); };
    motion_.renewLifetime();
    if (phase == Gesture::Phase::Began || phase == Gesture::Phase::Changed)
        moveBy(pan.step());
    else if (phase == Gesture::Phase::Ended && Flick::isFastEnough(pan.velocity()))
        Flick::run(motion_, pan.velocity(), moveBy);
}

bool MapView::wheel(const Wheel& wheel)
{
    // The exponential makes equal distances multiply the scale equally, so scrolling back by the
    // same distance restores the level, unless a limit was reached.
    zoomBy(std::exp(-wheel.distance.y() / 200), mapFromScene(wheel.position));
    return true;
}

void MapView::zoomBy(double factor, QPointF around)
{
    motion_.renewLifetime();
    const QPointF held = projectedAt(around);
    const double level = std::clamp(zoom_ + std::log2(factor), kWidestZoom, kDeepestZoom);
    // The place under `around` stays where it is: one level deeper, its distance from the centre
    // halves as the world doubles. The limited level is used here, so that at either limit the
    // factor is 1 and the map does not drift.
    moveTo(held + (centre_ - held) * std::exp2(zoom_ - level), level);
    zoomRest_.start(kZoomRest, [this] { zoomDidEnd(); });
}

void MapView::zoomDidEnd()
{
    if (onZoomEnded)
        onZoomEnded();
}

void MapView::moveTo(QPointF centre, double zoomLevel)
{
    // Set first, because `worldSize` below depends on it.
    zoom_ = zoomLevel;
    // Keeps the view's upper and lower edges on the world: 256 high at level 1 gives 0.25, so y
    // stays between 0.25 and 0.75. If the world is lower than the view, 0.5 holds it in the
    // middle.
    const double half = std::min(0.5, height() / 2 / worldSize());
    centre_ = {centre.x() - std::floor(centre.x()), std::clamp(centre.y(), half, 1 - half)};
    setNeedsLayout();
    if (onRegionChanged)
        onRegionChanged();
}

// ---- Pins

void MapView::setPins(const QList<Coordinate>& places, std::function<Control*(int)> makePin)
{
    for (const Pin& pin : std::exchange(pins_, {})) {
        if (pin.view)
            pin.view->dispose();
    }
    for (const Coordinate place : places)
        pins_.push_back({MapTiles::projected(place)});
    makePin_ = std::move(makePin);
    // Not through `selectPin`, which would look up the former index among the new pins.
    selected_.reset();
    setNeedsLayout();
}

void MapView::selectPin(std::optional<int> pin)
{
    // A selected pin has a view even when it is out of sight, since selecting makes one below.
    if (selected_)
        pins_[*selected_].view->setSelected(false);
    selected_ = pin;
    if (!pin)
        return;
    makePinView(*pin);
    pins_[*pin].view->setSelected(true);
    setNeedsLayout();
}

void MapView::makePinView(int pin)
{
    Control*& view = pins_.at(pin).view;
    if (view)
        return;
    view = makePin_(pin);
    // Takes the place of any `onTap` that `makePin_` has set.
    view->onTap = [this, pin] { tap(pin); };
    addSubview(view);
}

void MapView::tap(std::optional<int> pin)
{
    // Selects first, so that `onTapped` can read the new `selectedPin`.
    selectPin(pin);
    if (onTapped)
        onTapped();
}

void MapView::layoutSubviews()
{
    ground_->setPieces(tiles_->piecesIn(bounds(), bounds().center() - centre_ * worldSize(), zoom_));
    // A pin stands above its place, so one below the lower edge may still show, while one above
    // the upper edge cannot. Hence no margin at the top.
    const QRectF sight = bounds().adjusted(-kPinReach, 0, kPinReach, kPinReach);
    for (int index = 0; index < std::ssize(pins_); ++index) {
        const QPointF point = pointAt(pins_[index].place);
        const bool inSight = sight.contains(point);
        if (inSight)
            makePinView(index);
        Control* view = pins_[index].view;
        if (view)
            view->setHidden(!inSight);
        if (inSight)
            view->setOrigin(point - QPointF(view->width() / 2, view->height()));
    }
    // Comes last, because pins made in the loop are added above the earlier ones.
    if (selected_)
        pins_[*selected_].view->bringToFront();
}
