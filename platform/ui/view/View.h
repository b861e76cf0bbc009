#pragma once

#include "core/Lifetime.h"
#include "ui/view/Backdrop.h"
#include "ui/view/Gesture.h"
#include "ui/view/Input.h"
#include "ui/view/Theme.h"

#include <QAccessible>
#include <QQuickItem>

#include <array>

class FlipTransform;
class QPainter;

/// Which sizes and margins give way when the superview changes its size.
enum Flexible {
    FlexibleLeft = 1,
    FlexibleWidth = 2,
    FlexibleRight = 4,
    FlexibleTop = 8,
    FlexibleHeight = 16,
    FlexibleBottom = 32,
    FlexibleSize = FlexibleWidth | FlexibleHeight,
};

/// A rectangle of the window, in points.
///
/// A view has an owner, who deletes it (its QObject parent), and a place (its superview). They are usually the same
/// view, but a page may move from cell to cell while its screen owns it.
///
/// Views get no pointer events from Qt: the Window finds the view under a touch, lets gestures look first, and calls
/// the touch operations below.
class View : public QQuickItem, public Lifetime {
public:
    View();
    ~View() override;

    /// Null when `object` is no view. Use it instead of `dynamic_cast`, which crashes on the web engine's items: they
    /// are built without type information.
    static View* from(QObject* object);

    // ---- Tree

    /// Makes a view that this one owns and shows.
    template <class T = View, class... Arguments>
    T* add(Arguments&&... arguments)
    {
        auto* view = new T(std::forward<Arguments>(arguments)...);
        addSubview(view);
        return view;
    }
    /// Shows `view` in front of the others, and owns it unless it has an owner.
    void addSubview(View* view);
    void insertSubviewAtBack(View* view);
    void bringToFront();
    /// Leaves its place and keeps its owner.
    void removeFromSuperview();
    /// Leaves its place, stops hearing answers, and is deleted soon. Safe from inside its own callbacks.
    void dispose();
    View* superview() const;
    /// Back to front.
    QList<View*> subviews() const;
    /// True for the view itself too.
    bool isInside(const View* ancestor) const;
    View* viewWithTag(int wanted);

    int tag = 0;

    // ---- Geometry

    /// In the superview; during an animation, where it is going.
    QRectF frame() const;
    void setFrame(const QRectF& frame);
    void setFrame(double x, double y, double width, double height) { setFrame({x, y, width, height}); }
    void setOrigin(QPointF origin) { setFrame({origin, frame().size()}); }
    void resize(QSizeF size) { setFrame({frame().topLeft(), size}); }
    QRectF bounds() const { return {0, 0, width(), height()}; }
    QPointF center() const { return frame().center(); }
    void setCenter(QPointF center);
    QRectF frameInWindow() const { return mapRectToScene(bounds()); }
    /// Takes the superview's bounds and keeps them.
    void fillSuperview();

    /// A combination of Flexible.
    int autoresizing = 0;

    virtual QSizeF sizeThatFits(QSizeF limit) const { return size(); }
    void sizeToFit();

    /// A layout pass follows before the next frame; a change of size asks for one by itself.
    void setNeedsLayout();
    /// Runs the passes that are due, here and below, now.
    void layoutIfNeeded();
    /// Runs after `layoutSubviews`, for views that are no class of their own.
    std::function<void()> onLayout;

    // ---- Look

    double alpha() const;
    void setAlpha(double alpha);
    /// Scales around the centre; the frame stays.
    void setZoom(double zoom);
    /// Turns clockwise around the centre, in degrees; the frame stays.
    void setAngle(double degrees);
    /// Turns like a card around its upright middle line: edge on at 90 degrees, mirrored at 180.
    void setFlip(double degrees);
    bool isHidden() const { return hidden_; }
    void setHidden(bool hidden);
    /// In a window, and neither it nor a view around it is hidden or transparent.
    bool isShowing() const;
    void setClipsToBounds(bool clips) { setClip(clips); }

    const Backdrop& backdrop() const { return backdrop_; }
    void setBackdrop(const Backdrop& backdrop);
    void setBackgroundColor(QColor color);
    /// Rounds the backdrop, not the subviews.
    void setCornerRadius(double radius, int corners = AllCorners);
    void setBorder(QColor color, double width = Metric::hairline());
    void setShadow(Shadow shadow);

    /// Adds a line of one device pixel that stays along an edge. `inset` shortens it at its left or upper end.
    View* addHairline(Qt::Edge edge, QColor color = Color::separator, double inset = 0);

    void setNeedsDisplay();

    /// Calls `drawn` once this view's own content is up to date on the screen: at once, unless it is a page.
    virtual void whenDrawn(Owner owner, std::function<void()> drawn);
    /// A picture of the view and all that is in it, at the screen's scale, once the pages in it have drawn. It may be
    /// covered, moved aside or transparent. The answer always comes, later; it is null when no window shows the view.
    void snapshot(Owner owner, std::function<void(const QImage&)> done);

    // ---- Input

    /// False lets touches, the wheel and keys pass this view and everything in it.
    bool userInteractionEnabled = true;
    /// Touches that miss every subview go to what lies behind, as for a layer that only carries others.
    bool passesTouches = false;
    /// Keys that nothing inside takes go no further, as under an alert.
    bool isModal = false;

    /// The frontmost view that would get a touch at `point`, which is in this view's coordinates.
    virtual View* hitTest(QPointF point);

    template <class T, class... Arguments>
    T* addGesture(Arguments&&... arguments)
    {
        auto gesture = std::make_shared<T>(std::forward<Arguments>(arguments)...);
        gesture->view_ = this;
        gestures_.push_back(gesture);
        return gesture.get();
    }
    void removeGestures() { gestures_.clear(); }

    /// Offered to the touched view, then outwards. The view that answers true gets the rest of the touch.
    virtual bool touchBegan(const Touch&) { return false; }
    virtual void touchMoved(const Touch&) {}
    virtual void touchEnded(const Touch&) {}
    virtual void touchCancelled(const Touch&) {}
    /// Offered to the view under the pointer, then outwards, until one answers true.
    virtual bool wheel(const Wheel&) { return false; }
    /// The right mouse button, at a point of the window. Offered as the wheel is.
    virtual bool secondaryClick(QPointF) { return false; }
    /// A key that the focused item left alone, offered to all showing views: front before back, inner before outer.
    virtual bool keyPressed(const QKeyEvent&) { return false; }

    /// True where a mouse drag selects text instead of scrolling.
    virtual bool selectsTextAt(QPointF) const { return false; }
    /// True for controls: tap gestures of the views around them leave their taps alone.
    virtual bool takesTaps() const { return false; }

    /// Takes the keyboard from any text input inside this view.
    void endEditing();

    // ---- Screen readers, and tests, find a view by these

    void setAccessibleName(const QString& name) { accessibleName_ = name; }
    void setAccessibleRole(QAccessible::Role role) { accessibleRole_ = role; }
    /// The name that was set, or else the text that the view shows.
    QString accessibleName() const { return accessibleName_.isEmpty() ? shownText() : accessibleName_; }
    QAccessible::Role accessibleRole() const { return accessibleRole_; }
    virtual QString accessibleValue() const { return {}; }
    virtual QAccessible::State accessibleState() const { return {}; }

protected:
    virtual void layoutSubviews() {}
    /// Called only after `setDrawsContent(true)`, which costs a picture of the view's size.
    virtual void draw(QPainter&) {}
    void setDrawsContent(bool draws);
    virtual QString shownText() const { return {}; }
    virtual bool pointInside(QPointF point) const { return bounds().contains(point); }

    /// Hands a touch, as the mouse event `type`, to one of Qt's own items inside this view (a text input, a page).
    static void forwardTouch(QQuickItem* item, QEvent::Type type, const Touch& touch);

    void geometryChange(const QRectF& now, const QRectF& before) override;
    void itemChange(ItemChange change, const ItemChangeData& data) override;
    void updatePolish() override;
    QSGNode* updatePaintNode(QSGNode* node, UpdatePaintNodeData*) override;

private:
    friend class PropertyAnimation;
    friend class TouchRouter;
    enum Property { Frame, Alpha, Zoom, Angle, Flip, PropertyCount };
    /// Where a property is going, and which animation takes it there. Numbers travel in the rectangle's x.
    struct Flight {
        QRectF target;
        quint64 animation = 0;
    };

    void change(Property property, const QRectF& value);
    QRectF presented(Property property) const;
    void present(Property property, const QRectF& value);
    void autoresize(QSizeF superviewBefore, QSizeF superviewNow);

    Backdrop backdrop_;
    std::array<Flight, PropertyCount> flights_;
    std::vector<std::shared_ptr<Gesture>> gestures_;
    FlipTransform* flip_ = nullptr;
    QString accessibleName_;
    QAccessible::Role accessibleRole_ = QAccessible::Client;
    bool hidden_ = false;
    bool needsLayout_ = false;
    bool drawsContent_ = false;
    bool contentStale_ = true;
};
