/*
 * Turns drags, flicks, wheel steps, keys and calls from code into one offset, which moveTo applies
 * to the content and the indicator before it tells the subclass and then the delegate. Glides and
 * flicks run bound to moving_, with motion_ telling which kind is under way, and stopMoving ends
 * one before another begins. The limits are worked out anew at each use from the content, the
 * inset and the view's size, so they may change during a movement. A drag passes through
 * beginDrag, dragBy and endDrag, which may hand over to glideTo or coast. Without paging, a run of
 * wheel steps takes the same way, and a timer ends it.
 */
#include "ui/lists/ScrollView.h"

#include "ui/lists/private/Flick.h"
#include "ui/view/Animation.h"

#include <QKeyEvent>
#include <QQuickWindow>

#include <cmath>

using namespace std::chrono_literals;

namespace {

constexpr Timing kWheelStep{140ms, QEasingCurve::OutQuad};
/// A run of wheel steps is over after this long without one.
constexpr auto kWheelRest = 250ms;
constexpr auto kIndicatorStay = 600ms;
/// The share of a drag that the content follows beyond its ends.
constexpr double kPullResistance = 0.5;
/// Points a second at which a short drag still turns the page.
constexpr double kPageTurnSpeed = 250;
constexpr double kKeyStep = 44;
constexpr double kIndicatorWidth = 3;
constexpr double kIndicatorMargin = 2;
constexpr double kShortestIndicator = 24;
/// Further than any content reaches: as a target, the very end, wherever that is by then.
constexpr double kFar = 1e9;

PanGesture::Axis axisFor(Qt::Orientations directions)
{
    if (directions == Qt::Vertical)
        return PanGesture::Axis::Vertical;
    return directions == Qt::Horizontal ? PanGesture::Axis::Horizontal : PanGesture::Axis::Any;
}

/// Where a drag of `step` leads from `offset`, when the way outside the limits counts less.
double pulled(double offset, double step, double minimum, double maximum)
{
    // The way outside is first stretched back to the finger's own. With limits 0 and 100, an
    // offset of -10 means a finger at -20: a step of -20 leads to -40, shown as -20, while a step
    // of 30 leads to 10, inside and at full measure.
    const double inside = std::clamp(offset, minimum, maximum);
    const double finger = inside + (offset - inside) / kPullResistance + step;
    const double limit = std::clamp(finger, minimum, maximum);
    return limit + (finger - limit) * kPullResistance;
}

// Moves no further than needed. With room for 100 and an offset of 0, a stretch from 150 to 170
// gives 70, so that its end just shows; one longer than the room gives its start.
double offsetShowing(double start, double length, double offset, double room)
{
    return std::min(start, std::max(offset, start + length - room));
}

} // namespace

ScrollView::ScrollView(Qt::Orientations directions) : directions_(directions), content_(add()), indicator_(add())
{
    setClipsToBounds(true);
    content_->passesTouches = true;
    // Strips and pages show by themselves that there is more beside them.
    showsScrollIndicator = directions != Qt::Horizontal;
    indicator_->userInteractionEnabled = false;
    indicator_->setBackdrop({.fill = Color::veil, .radius = kIndicatorWidth / 2});
    indicator_->setAlpha(0);

    pan_ = addGesture<PanGesture>(axisFor(directions),
                                  [this](const PanGesture& pan, Gesture::Phase phase) { followPan(pan, phase); });
    // While it bounces, even content that fits can be pulled. Otherwise a drag that could move
    // nothing is left alone.
    pan_->shouldReceive = [this](const Touch&) {
        return scrollEnabled && (bounces || minimumOffset() != maximumOffset());
    };
    // A touch that stops a flick is no tap on whatever happened to pass under it.
    pan_->beginsAtOnce = [this] { return isDecelerating() && !pagingEnabled && offset_ == clamped(offset_); };
}

void ScrollView::setDirections(Qt::Orientations directions)
{
    directions_ = directions;
    pan_->axis = axisFor(directions);
}

// ---- Limits

QPointF ScrollView::minimumOffset() const
{
    // An inset of 20 at the top makes -20 the start: the content then rests 20 points lower.
    return {-inset_.left(), -inset_.top()};
}

QPointF ScrollView::maximumOffset() const
{
    const QPointF room(contentSize_.width() + inset_.right() - width(),
                       contentSize_.height() + inset_.bottom() - height());
    // Content 1000 high with insets of 20 above and 30 below, in a view of 400, has a room of 630
    // and a range of 650, so the offset runs from -20 to 630.
    const QPointF range = along(room - minimumOffset());
    // Content shorter than the view would give a negative range. Raised to 0, it makes both limits
    // equal, and std::clamp gets no maximum below its minimum.
    return minimumOffset() + QPointF(std::max(0.0, range.x()), std::max(0.0, range.y()));
}

QPointF ScrollView::along(QPointF distance) const
{
    return {directions_ & Qt::Horizontal ? distance.x() : 0, directions_ & Qt::Vertical ? distance.y() : 0};
}

QPointF ScrollView::clamped(QPointF offset) const
{
    const QPointF minimum = minimumOffset();
    const QPointF maximum = maximumOffset();
    return {std::clamp(offset.x(), minimum.x(), maximum.x()), std::clamp(offset.y(), minimum.y(), maximum.y())};
}

void ScrollView::keepWithinLimits()
{
    // A drag or a movement minds the limits by itself.
    if (!dragging_ && motion_ == Movement::None)
        moveTo(clamped(offset_));
}

void ScrollView::setContentSize(QSizeF size)
{
    resizeContent(size, {});
}

void ScrollView::resizeContent(QSizeF size, QPointF shift)
{
    contentSize_ = size;
    // The content view is at least as large as the scroll view, while contentSize_ keeps the true
    // size for the limits.
    content_->setSize(size.expandedTo(this->size()));
    // A running glide must end at the same spot of the content, so its target shifts too.
    target_ += shift;
    const bool atRest = !dragging_ && motion_ == Movement::None;
    // With 300 points added above, an offset of 50 becomes 350 and the same things stay in sight.
    // During a drag or movement the offset may lie outside the limits, and clamping it would make
    // an over-pull jump.
    moveTo(atRest ? clamped(offset_ + shift) : offset_ + shift);
}

void ScrollView::setContentInset(const QMarginsF& inset, bool animated)
{
    if (inset == inset_)
        return;
    // Asked before the new inset is stored, since the minimum depends on it. Content resting at 0
    // goes to -50 when the top inset grows from 0 to 50.
    const bool atStart = offset_ == minimumOffset();
    inset_ = inset;
    if (dragging_ || motion_ != Movement::None)
        return;
    const QPointF target = atStart ? QPointF(-kFar, -kFar) : offset_;
    if (clamped(target) != offset_)
        setContentOffset(target, animated);
}

void ScrollView::geometryChange(const QRectF& now, const QRectF& before)
{
    View::geometryChange(now, before);
    // A mere change of place leaves the limits as they were. A larger view lowers the maximum, so
    // the offset may have to come back.
    if (now.size() == before.size())
        return;
    content_->setSize(contentSize_.expandedTo(now.size()));
    keepWithinLimits();
}

// ---- Moving

void ScrollView::moveTo(QPointF offset)
{
    if (offset == offset_)
        return;
    offset_ = offset;
    // Only the position is snapped. The offset keeps its fractions, so that small steps add up.
    content_->setPosition({-Metric::snapped(offset.x()), -Metric::snapped(offset.y())});
    // A jump made by code at rest places the indicator but does not light it up.
    if (dragging_ || motion_ != Movement::None)
        flashScrollIndicators();
    else
        placeIndicator();
    didScroll();
    if (scrollDelegate_)
        scrollDelegate_->scrollViewDidScroll(*this);
}

void ScrollView::setContentOffset(QPointF offset, bool animated)
{
    // A glide left running would pull the offset away again in its next frame. An animated target
    // is stored as given and clamped on the way, so that scrollToTop finds the start even if the
    // inset changes meanwhile.
    stopMoving();
    if (animated)
        glideTo(offset, Movement::Scripted);
    else
        moveTo(clamped(offset));
}

void ScrollView::scrollRectToVisible(const QRectF& rect, bool animated)
{
    const QPointF offset(offsetShowing(rect.x(), rect.width(), offset_.x(), width()),
                         offsetShowing(rect.y(), rect.height(), offset_.y(), height()));
    setContentOffset(offset, animated);
}

void ScrollView::scrollToTop(bool animated)
{
    setContentOffset({offset_.x(), -kFar}, animated);
}

void ScrollView::stopMoving()
{
    // Lets go of the frames and the ending bound to the old lifetime. The delegate hears nothing
    // of a movement that is cut short here.
    moving_.renewLifetime();
    motion_ = Movement::None;
}

// Each frame covers a share of what is left, so that the content and the limits may change on the way.
void ScrollView::glideTo(QPointF target, Movement movement)
{
    stopMoving();
    motion_ = movement;
    target_ = target;
    auto step = [this, done = 0.0](double progress) mutable {
        // From 0 to 100, a progress of 0.2 leads to 20. At 0.5 the share is 0.3 / 0.8 = 0.375 of
        // the remaining 80, which leads to 50. At 1 the division is skipped, as nothing may be
        // left to divide by.
        const double share = progress >= 1 ? 1 : (progress - done) / (1 - done);
        done = progress;
        const QPointF end = clamped(target_);
        moveTo(share >= 1 ? end : offset_ + (end - offset_) * share);
    };
    const Timing timing = movement == Movement::Wheeling   ? kWheelStep
                          : movement == Movement::Coasting ? Motion::arrive
                                                           : Motion::move;
    Animation::tween(moving_, timing, step, [this] { finishMovement(); });
}

void ScrollView::coast(QPointF velocity)
{
    auto step = [this](QPointF way) {
        const QPointF next = clamped(offset_ + way);
        // A real step that changes nothing has met the limits. A tiny one may leave the offset
        // equal anywhere, so it does not end the flick. Where both directions scroll, the content
        // slides along one edge until the other stops it too.
        if (next == offset_ && way.manhattanLength() > 0.01)
            finishMovement();
        else
            moveTo(next);
    };
    Flick::run(moving_, velocity, step, [this] { finishMovement(); });
}

void ScrollView::finishMovement()
{
    // Remembered because stopMoving clears it, and keepWithinLimits acts only once it is cleared.
    // The delegate comes last, so it may start a new movement. Wheel and key glides end without a
    // call.
    const Movement ended = motion_;
    stopMoving();
    keepWithinLimits();
    if (scrollDelegate_ && ended == Movement::Coasting)
        scrollDelegate_->scrollViewDidEndDecelerating(*this);
    else if (scrollDelegate_ && ended == Movement::Scripted)
        scrollDelegate_->scrollViewDidEndScrollingAnimation(*this);
}

// ---- Dragging

void ScrollView::followPan(const PanGesture& pan, Gesture::Phase phase)
{
    switch (phase) {
    case Gesture::Phase::Began: beginDrag(); break;
    // The content follows the finger, so a finger moving down makes the offset smaller.
    case Gesture::Phase::Changed: dragBy(along(-pan.step())); break;
    case Gesture::Phase::Ended: endDrag(along(-pan.velocity())); break;
    // Still ended as a drag, though without speed: an over-pull has to return and a page has to
    // settle.
    case Gesture::Phase::Cancelled: endDrag({}); break;
    }
}

void ScrollView::beginDrag()
{
    stopMoving();
    // Otherwise the timer of an earlier wheel run would end this drag. A wheel run that begins
    // here starts it again afterwards.
    wheelRest_.stop();
    dragging_ = true;
    willBeginDragging();
    if (scrollDelegate_)
        scrollDelegate_->scrollViewWillBeginDragging(*this);
}

void ScrollView::dragBy(QPointF step)
{
    if (!bounces)
        return moveTo(clamped(offset_ + step));
    const QPointF minimum = minimumOffset();
    const QPointF maximum = maximumOffset();
    moveTo({pulled(offset_.x(), step.x(), minimum.x(), maximum.x()),
            pulled(offset_.y(), step.y(), minimum.y(), maximum.y())});
}

void ScrollView::endDrag(QPointF velocity)
{
    const bool overPulled = offset_ != clamped(offset_);
    const bool goesOn = pagingEnabled || overPulled || Flick::isFastEnough(velocity);
    dragging_ = false;
    if (goesOn) {
        stopMoving();
        // Set before the delegate is told, so that isDecelerating already agrees with what it
        // hears.
        motion_ = Movement::Coasting;
    }
    if (scrollDelegate_)
        scrollDelegate_->scrollViewDidEndDragging(*this, goesOn);
    // The delegate may have set an offset of its own, which clears or replaces the movement. Its
    // choice then stands.
    if (motion_ != Movement::Coasting)
        return;

    if (pagingEnabled) {
        // A fast drag counts for almost half a page more. At 0.1 of a page it reaches 0.59 and
        // turns, while a slow one falls back. Being below a half, the addition turns no page by
        // itself.
        const auto lean = [](double speed) {
            return std::abs(speed) < kPageTurnSpeed ? 0 : std::copysign(0.49, speed);
        };
        glideTo(pageNear(offset_ + QPointF(lean(velocity.x()) * width(), lean(velocity.y()) * height())),
                Movement::Coasting);
    } else if (overPulled) {
        // The target is the present place, outside the limits. As glideTo clamps it in each frame,
        // the content returns to the nearest limit, whatever the speed was.
        glideTo(offset_, Movement::Coasting);
    } else {
        coast(velocity);
    }
}

// ---- Pages

QPointF ScrollView::pageNear(QPointF offset) const
{
    // A view without a size has no pages, and dividing by it must be avoided.
    const auto snap = [](double place, double page) { return page > 0 ? std::round(place / page) * page : 0; };
    return clamped({snap(offset.x(), width()), snap(offset.y(), height())});
}

bool ScrollView::turnPage(int pages)
{
    // Counted from where a running glide will end, so that two quick turns lead two pages on. At
    // the last page nothing moves, and the answer is false.
    const QPointF from = pageNear(motion_ == Movement::None ? offset_ : target_);
    const QPointF to = pageNear(from + along({width(), height()}) * pages);
    if (to != from)
        glideTo(to, Movement::Coasting);
    return to != from;
}

// ---- Wheel and keys

bool ScrollView::wheel(const Wheel& wheel)
{
    const QPointF distance = along(wheel.distance);
    // Refuses a step that leads at least as far across as along: in a vertical view (3, 3) is
    // refused and (2, 3) taken. A step of no length is refused too.
    if (!scrollEnabled || distance.manhattanLength() <= (wheel.distance - distance).manhattanLength())
        return false;

    const bool running = wheelRest_.isActive();
    if (pagingEnabled) {
        // Only the first step of a run turns a page. The later ones just prolong the run, whose
        // timer has nothing else to do.
        if (!running)
            turnPage(distance.x() + distance.y() > 0 ? 1 : -1);
        wheelRest_.start(kWheelRest, [] {});
        return true;
    }

    // Steps add up while a glide runs: at 20 on the way to 100, a step of 60 aims at 160.
    const QPointF from = motion_ == Movement::Wheeling ? clamped(target_) : offset_;
    if (!running) {
        // A run that merely arrives at the end pulls nothing: a touchpad's momentum would refresh the list.
        wheelIsPulling_ = clamped(from + distance) == clamped(from);
        // During a drag by touch the step is taken but moves nothing. At an end that cannot be
        // pulled it is refused, and no drag begins.
        if (dragging_ || (wheelIsPulling_ && !(wheelPulls && distance.y() > 0)))
            return dragging_;
        beginDrag();
    }
    // One step back ends the pulling for the rest of the run.
    wheelIsPulling_ &= distance.y() > 0;
    // Started again by each step, so the drag ends only when the run has paused. It ends without
    // speed, and an over-pull glides back.
    wheelRest_.start(kWheelRest, [this] { endDrag({}); });

    if (wheelIsPulling_) {
        dragBy(distance);
    } else if (wheel.precise) {
        // Precise steps are followed at once, without a glide that would lag behind them.
        stopMoving();
        moveTo(clamped(from + distance));
    } else {
        glideTo(from + distance, Movement::Wheeling);
    }
    return true;
}

bool ScrollView::keyPressed(const QKeyEvent& key)
{
    if (!scrollEnabled || dragging_ || (key.modifiers() & (Qt::ControlModifier | Qt::AltModifier)))
        return false;
    if (pagingEnabled) {
        const bool sideways = directions_ & Qt::Horizontal;
        if (key.key() == (sideways ? Qt::Key_Left : Qt::Key_Up))
            return turnPage(-1);
        return key.key() == (sideways ? Qt::Key_Right : Qt::Key_Down) && turnPage(1);
    }
    // Leaves a strip of the former page in sight: a height of 600 moves by 556. A very low view
    // still moves by one key step.
    const double page = std::max(kKeyStep, height() - kKeyStep);
    switch (key.key()) {
    case Qt::Key_Up: return scrollByKey({0, -kKeyStep});
    case Qt::Key_Down: return scrollByKey({0, kKeyStep});
    case Qt::Key_Left: return scrollByKey({-kKeyStep, 0});
    case Qt::Key_Right: return scrollByKey({kKeyStep, 0});
    case Qt::Key_PageUp: return scrollByKey({0, -page});
    case Qt::Key_PageDown: return scrollByKey({0, page});
    case Qt::Key_Home: return scrollByKey({0, -kFar});
    case Qt::Key_End: return scrollByKey({0, kFar});
    default: return false;
    }
}

bool ScrollView::scrollByKey(QPointF distance)
{
    const QPointF from = motion_ == Movement::Wheeling ? clamped(target_) : offset_;
    const QPointF to = clamped(from + along(distance));
    // False when the key moves nothing, at an end or in a direction that does not scroll.
    if (to == from)
        return false;
    glideTo(to, Movement::Wheeling);
    return true;
}

void ScrollView::itemChange(ItemChange change, const ItemChangeData& data)
{
    View::itemChange(change, data);
    if (change != ItemSceneChange)
        return;
    // The old window's focus no longer matters. When the view leaves its scene, the new window is
    // null and nothing is watched.
    disconnect(focusWatch_);
    if (data.window) {
        focusWatch_ = connect(data.window, &QQuickWindow::activeFocusItemChanged, this, [this, owner = Owner(this)] {
            if (owner.alive())
                revealFocus();
        });
    }
}

// Tab may lead out of sight. What is clicked shows already, and must not move under the pointer.
void ScrollView::revealFocus()
{
    const QQuickItem* focused = window() ? window()->activeFocusItem() : nullptr;
    if (!scrollEnabled || pagingEnabled || !focused || !content_->isAncestorOf(focused))
        return;
    const QRectF rect = content_->mapRectFromItem(focused, focused->boundingRect());
    // Both are in the content's coordinates. Something partly in sight counts as shown and stays
    // put.
    if (!rect.intersects(visibleRect()))
        scrollRectToVisible(rect, true);
}

// ---- Indicator

void ScrollView::placeIndicator()
{
    // Worked out for the right edge, and turned over to the bottom edge where only that direction scrolls.
    const auto turned = [this](QPointF point) { return directions_ == Qt::Horizontal ? point.transposed() : point; };
    const QPointF extent = turned({width(), height()});
    const double range = turned(maximumOffset() - minimumOffset()).y();
    const double track = extent.y() - 2 * kIndicatorMargin;
    // A positive range also keeps the share below from a division by zero, and the track must have
    // room for the shortest indicator.
    indicator_->setVisible(showsScrollIndicator && range > 0 && track > kShortestIndicator);
    if (!indicator_->isVisible())
        return;
    // In a view of 400 with a range of 1200, the track is 396 and the indicator 396 * 400 / 1600 =
    // 99 long. Halfway down it lies at 150.5 before snapping. An over-pull leaves it at the end,
    // as the offset is clamped.
    const double length = std::round(std::max(kShortestIndicator, track * extent.y() / (extent.y() + range)));
    const double share = turned(clamped(offset_) - minimumOffset()).y() / range;
    const QPointF size = turned({kIndicatorWidth, length});
    indicator_->setSize({size.x(), size.y()});
    indicator_->setPosition(turned({extent.x() - kIndicatorWidth - kIndicatorMargin,
                                    Metric::snapped(kIndicatorMargin + (track - length) * share)}));
}

void ScrollView::flashScrollIndicators()
{
    placeIndicator();
    if (!indicator_->isVisible())
        return;
    indicator_->setAlpha(1);
    // Each change of the offset during a movement starts this wait again, so the fading begins
    // only after the last one.
    indicatorRest_.start(kIndicatorStay,
                         [this] { Animation::run(this, Motion::leave, [this] { indicator_->setAlpha(0); }); });
}
