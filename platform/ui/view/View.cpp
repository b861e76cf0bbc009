/*
 * Builds a tree of views on QQuickItem, with frames, autoresizing, layout, a painted look and
 * touch. Frame, opacity, zoom, angle and flip go through change(), which hands the value to the
 * animation being gathered or shows it at once; while an animation runs, frame() and alpha()
 * answer with its target. A new size stretches the subviews straight away and marks layout and
 * content stale. updatePolish() then does the layout, and updatePaintNode() paints the content
 * into an image for the scene graph.
 */
#include "ui/view/View.h"

#include "ui/view/ScreenReader.h"
#include "ui/view/private/FlipTransform.h"
#include "ui/view/private/PropertyAnimation.h"
#include "ui/view/private/Snapshot.h"
#include "ui/view/private/ViewNode.h"

#include <QGuiApplication>
#include <QPainter>
#include <QQuickWindow>

#include <cmath>

namespace {

// Left alive at exit, so that views destroyed late can still take themselves out.
QSet<QObject*>& livingViews()
{
    static auto* const views = new QSet<QObject*>;
    return *views;
}

QRectF number(double value)
{
    return {value, 0, 0, 0};
}

/// Shares a change of the superview's length among the flexible ones of margin before, length and margin after.
std::pair<double, double> stretch(double start, double length, double before, double now, std::array<bool, 3> flexible)
{
    // A view that was placed before its superview had any size is meant as it stands.
    if (before == now || (before == 0 && start + length > 0))
        return {start, length};
    // Take a view at 10, 80 long, in a superview that grows from 100 to 200. If its length alone
    // is flexible, it becomes 180 long; if both margins are, each gains 50 and the view moves to
    // 60.
    const std::array parts{start, length, before - start - length};
    double total = 0;
    int count = 0;
    for (int i = 0; i < 3; ++i) {
        total += flexible[i] ? std::max(0.0, parts[i]) : 0;
        count += flexible[i];
    }
    const auto gain = [&](int i) {
        // Negative parts count as zero. When the flexible ones add up to nothing they share the
        // change equally; count is at least 1 here, since part i is flexible itself.
        return !flexible[i] ? 0 : (now - before) * (total > 0 ? std::max(0.0, parts[i]) / total : 1.0 / count);
    };
    return {start + gain(0), length + gain(1)};
}

} // namespace

View::View()
{
    livingViews().insert(this);
}

View::~View()
{
    endLifetime();
    livingViews().remove(this);
    // Qt's own destructor hides the items inside, whose signals would reach a view that is half gone.
    for (QQuickItem* item : childItems())
        item->disconnect(this);
}

View* View::from(QObject* object)
{
    // Looks up the address without touching the object, so null, other items and views past their
    // destructor give null.
    return livingViews().contains(object) ? static_cast<View*>(object) : nullptr;
}

// ---- Tree

void View::addSubview(View* view)
{
    // A view without an owner gets this one. A later move to another superview changes where it is
    // shown, not who deletes it.
    if (!view->parent())
        view->setParent(this);
    view->setParentItem(this);
    view->bringToFront();
}

void View::insertSubviewAtBack(View* view)
{
    addSubview(view);
    if (QQuickItem* first = childItems().constFirst(); first != view)
        view->stackBefore(first);
}

void View::bringToFront()
{
    if (!parentItem())
        return;
    if (QQuickItem* last = parentItem()->childItems().constLast(); last != this)
        stackAfter(last);
}

void View::removeFromSuperview()
{
    // Comes first because endEditing() finds the focused item through the window, which is out of
    // reach once the view is detached.
    endEditing();
    setParentItem(nullptr);
}

void View::dispose()
{
    removeFromSuperview();
    endLifetime();
    // Deletion waits for the event loop, so a view may dispose of itself from its own handler.
    // endLifetime() has run by now and runs once more in the destructor.
    deleteLater();
}

View* View::superview() const
{
    return from(parentItem());
}

QList<View*> View::subviews() const
{
    QList<View*> views;
    for (QQuickItem* item : childItems()) {
        if (View* view = from(item))
            views.append(view);
    }
    // Back to front: childItems() has the stacking order, and a stable sort keeps it among views
    // of equal z. hitTest() relies on this.
    std::stable_sort(views.begin(), views.end(), [](View* a, View* b) { return a->z() < b->z(); });
    return views;
}

bool View::isInside(const View* ancestor) const
{
    return ancestor && (ancestor == this || ancestor->isAncestorOf(this));
}

View* View::viewWithTag(int wanted)
{
    if (tag == wanted)
        return this;
    for (View* view : subviews()) {
        if (View* found = view->viewWithTag(wanted))
            return found;
    }
    return nullptr;
}

// ---- Properties that can be animated

void View::change(Property property, const QRectF& value)
{
    // While an animation is being gathered, the value is handed over and not shown from here.
    // Otherwise a value that differs from the target replaces the flight.
    Flight& flight = flights_[property];
    if (auto* animation = PropertyAnimation::gathering()) {
        animation->add(this, property, value);
    } else if (!flight.animation || flight.target != value) {
        // A layout pass that only repeats the target leaves the animation alone.
        flight = {};
        present(property, value);
    }
}

QRectF View::presented(Property property) const
{
    switch (property) {
    case Alpha: return number(opacity());
    case Zoom: return number(scale());
    case Angle: return number(rotation());
    case Flip: return number(flip_ ? flip_->degrees() : 0);
    default: return {position(), size()};
    }
}

void View::present(Property property, const QRectF& value)
{
    switch (property) {
    case Alpha: return setOpacity(value.x());
    case Zoom: return setScale(value.x());
    case Angle: return setRotation(value.x());
    case Flip:
        if (!flip_)
            flip_ = new FlipTransform(*this);
        return flip_->setDegrees(value.x());
    default: setPosition({Metric::snapped(value.x()), Metric::snapped(value.y())}); setSize(value.size());
    }
}

QRectF View::frame() const
{
    return flights_[Frame].animation ? flights_[Frame].target : presented(Frame);
}

void View::setFrame(const QRectF& frame)
{
    change(Frame, frame);
}

double View::alpha() const
{
    return flights_[Alpha].animation ? flights_[Alpha].target.x() : opacity();
}

void View::setAlpha(double alpha)
{
    change(Alpha, number(alpha));
}

void View::setZoom(double zoom)
{
    change(Zoom, number(zoom));
}

void View::setAngle(double degrees)
{
    change(Angle, number(degrees));
}

void View::setFlip(double degrees)
{
    change(Flip, number(degrees));
}

// ---- Geometry

void View::setCenter(QPointF center)
{
    QRectF moved = frame();
    moved.moveCenter(center);
    setFrame(moved);
}

void View::fillSuperview()
{
    setFrame(superview()->bounds());
    autoresizing = FlexibleSize;
}

void View::sizeToFit()
{
    constexpr double kUnlimited = 1e6;
    resize(sizeThatFits({kUnlimited, kUnlimited}));
}

void View::geometryChange(const QRectF& now, const QRectF& before)
{
    QQuickItem::geometryChange(now, before);
    if (now.size() == before.size())
        return;
    for (View* view : subviews())
        view->autoresize(before.size(), now.size());
    setNeedsLayout();
    setNeedsDisplay();
}

void View::autoresize(QSizeF before, QSizeF now)
{
    if (!autoresizing)
        return;
    const auto has = [this](Flexible flag) { return (autoresizing & flag) != 0; };
    const auto resized = [&](const QRectF& rect) {
        const auto [left, width] = stretch(rect.x(), rect.width(), before.width(), now.width(),
                                           {has(FlexibleLeft), has(FlexibleWidth), has(FlexibleRight)});
        const auto [top, height] = stretch(rect.y(), rect.height(), before.height(), now.height(),
                                           {has(FlexibleTop), has(FlexibleHeight), has(FlexibleBottom)});
        return QRectF(left, top, width, height);
    };
    // A frame in flight has a target besides the rectangle on the screen. Both must follow the
    // superview, or the animation would end where the old size wanted it.
    if (flights_[Frame].animation)
        flights_[Frame].target = resized(flights_[Frame].target);
    // Not snapped: over the many steps of an animated resize the rounding would add up.
    const QRectF rect = resized(presented(Frame));
    setPosition(rect.topLeft());
    setSize(rect.size());
}

void View::setNeedsLayout()
{
    needsLayout_ = true;
    polish();
}

void View::updatePolish()
{
    // The flag falls before the layout runs, so a setNeedsLayout() from within it counts for
    // another pass. What layoutIfNeeded() has done is not repeated when Qt polishes.
    if (!std::exchange(needsLayout_, false))
        return;
    layoutSubviews();
    if (onLayout)
        onLayout();
}

void View::layoutIfNeeded()
{
    // The superview goes first, because its layout may resize the subviews and so make them need
    // one.
    updatePolish();
    for (View* view : subviews())
        view->layoutIfNeeded();
}

// ---- Look

void View::setHidden(bool hidden)
{
    if (hidden && !hidden_)
        endEditing();
    hidden_ = hidden;
    setVisible(!hidden);
}

bool View::isShowing() const
{
    // isVisible() takes in the ancestors but opacity() does not, hence the walk. Each opacity is
    // judged by itself: two of 0.05, one inside the other, still count as showing.
    if (!window() || !isVisible())
        return false;
    for (const QQuickItem* item = this; item; item = item->parentItem()) {
        if (item->opacity() < 0.01)
            return false;
    }
    return true;
}

void View::setBackdrop(const Backdrop& backdrop)
{
    if (backdrop == backdrop_)
        return;
    backdrop_ = backdrop;
    setFlag(ItemHasContents);
    update();
}

void View::setBackgroundColor(QColor color)
{
    Backdrop changed = backdrop_;
    changed.fill = color;
    setBackdrop(changed);
}

void View::setCornerRadius(double radius, int corners)
{
    Backdrop changed = backdrop_;
    changed.radius = radius;
    changed.corners = corners;
    setBackdrop(changed);
    setNeedsDisplay();
}

void View::setBorder(QColor color, double width)
{
    Backdrop changed = backdrop_;
    changed.border = color;
    changed.borderWidth = width;
    setBackdrop(changed);
}

void View::setShadow(Shadow shadow)
{
    Backdrop changed = backdrop_;
    changed.shadow = shadow;
    setBackdrop(changed);
}

View* View::addHairline(Qt::Edge edge, QColor color, double inset)
{
    View* line = add();
    line->setBackgroundColor(color);
    line->userInteractionEnabled = false;
    const auto place = [this, line, edge, inset] {
        // At scale 2 a line is 0.5 thick. In a superview 44.25 high, last() gives floor(88.51) *
        // 0.5 - 0.5 = 43.5. The 0.01 keeps a rounding error from costing a whole pixel.
        const double thin = Metric::hairline();
        // The last whole pixel: the next view may begin on half of one.
        const auto last = [thin](double length) { return std::floor(length / thin + 0.01) * thin - thin; };
        if (edge == Qt::TopEdge || edge == Qt::BottomEdge)
            line->present(Frame, {inset, edge == Qt::TopEdge ? 0 : last(height()), width() - inset, thin});
        else
            line->present(Frame, {edge == Qt::LeftEdge ? 0 : last(width()), inset, thin, height() - inset});
    };
    place();
    connect(this, &QQuickItem::widthChanged, line, place);
    connect(this, &QQuickItem::heightChanged, line, place);
    return line;
}

void View::setDrawsContent(bool draws)
{
    drawsContent_ = draws;
    // The flag stays on when drawing is turned off, so that updatePaintNode() still runs and takes
    // the old image away.
    setFlag(ItemHasContents);
    setNeedsDisplay();
}

void View::setNeedsDisplay()
{
    contentStale_ = true;
    if (flags() & ItemHasContents)
        update();
}

void View::whenDrawn(Owner, std::function<void()> drawn)
{
    drawn();
}

void View::snapshot(Owner owner, std::function<void(const QImage&)> done)
{
    takeSnapshot(*this, owner, std::move(done));
}

void View::itemChange(ItemChange change, const ItemChangeData& data)
{
    QQuickItem::itemChange(change, data);
    if (change == ItemDevicePixelRatioHasChanged)
        setNeedsDisplay();
    if (isModal && (change == ItemSceneChange || change == ItemVisibleHasChanged))
        ScreenReader::placeChanged();
}

QSGNode* View::updatePaintNode(QSGNode* old, UpdatePaintNodeData*)
{
    // With a threaded render loop this runs on the render thread while the GUI thread is blocked,
    // so draw() can read the view but must not change items.
    auto* node = old ? static_cast<ViewNode*>(old) : new ViewNode(*window());
    node->setBackdrop(backdrop_, size());
    if (std::exchange(contentStale_, false) || node->hasContent() != drawsContent_) {
        QImage image;
        if (drawsContent_ && !size().isEmpty()) {
            const double scale = Metric::scale();
            // Rounded up so that no edge is cut: 10.3 points at scale 2 take 21 pixels.
            image = QImage(qCeil(width() * scale), qCeil(height() * scale), QImage::Format_ARGB32_Premultiplied);
        }
        if (!image.isNull()) {
            image.setDevicePixelRatio(Metric::scale());
            image.fill(Qt::transparent);
            // Lives in this block so that painting has ended before the node gets the image.
            QPainter painter(&image);
            painter.setRenderHints(QPainter::Antialiasing | QPainter::TextAntialiasing |
                                   QPainter::SmoothPixmapTransform);
            draw(painter);
        }
        node->setContent(image);
    }
    return node;
}

// ---- Input

View* View::hitTest(QPointF point)
{
    if (!isVisible() || !userInteractionEnabled || opacity() < 0.01)
        return nullptr;
    const bool inside = pointInside(point);
    if (!inside && clip())
        return nullptr;

    // A small control answers beyond its edges, but never in place of a control that was touched itself.
    View* nearMiss = nullptr;
    const QList<View*> views = subviews();
    for (auto view = views.crbegin(); view != views.crend(); ++view) {
        View* hit = (*view)->hitTest(mapToItem(*view, point));
        if (!hit)
            continue;
        const bool exact = hit->bounds().contains(mapToItem(hit, point));
        // Say a touch lands just beside a small button, on a label behind it. The label is hit
        // exactly, but if it takes no taps the button gets the touch; another button hit exactly
        // would win.
        if (exact)
            return nearMiss && !hit->takesTaps() ? nearMiss : hit;
        if (!nearMiss)
            nearMiss = hit;
    }
    // When the point is not inside, a near miss among the subviews is dropped, unless this view
    // passes touches on or has no size of its own.
    if (nearMiss && (inside || passesTouches || size().isEmpty()))
        return nearMiss;
    return inside && !passesTouches ? this : nullptr;
}

void View::endEditing()
{
    QQuickItem* focused = window() ? window()->contentItem()->scopedFocusItem() : nullptr;
    if (focused && (focused == this || isAncestorOf(focused))) {
        // Text still being composed belongs to the field with the active focus, so it is committed
        // before the focus goes.
        if (focused->hasActiveFocus())
            QGuiApplication::inputMethod()->commit();
        focused->setFocus(false);
    }
}

void View::forwardTouch(QQuickItem* item, QEvent::Type type, const Touch& touch)
{
    const auto send = [&](QEvent::Type as) {
        const QPointF global = item->window() ? item->window()->mapToGlobal(touch.position) : touch.position;
        QMouseEvent event(as, item->mapFromScene(touch.position), touch.position, global,
                          as == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton,
                          as == QEvent::MouseButtonRelease ? Qt::NoButton : Qt::LeftButton, touch.modifiers);
        event.setTimestamp(touch.time);
        QCoreApplication::sendEvent(item, &event);
    };
    // Handling the press may delete the item, and then no double click may be sent to it.
    const QPointer alive(item);
    send(type);
    if (alive && type == QEvent::MouseButtonPress && touch.tapCount == 2)
        send(QEvent::MouseButtonDblClick);
}
