#pragma once

#include "core/MainQueue.h"
#include "ui/view/View.h"

#include <QMarginsF>

class ScrollView;

/// A run of wheel steps counts as a drag.
class ScrollViewDelegate {
public:
    virtual ~ScrollViewDelegate() = default;

    virtual void scrollViewWillBeginDragging(ScrollView&) {}
    /// Inside every change of the offset, whoever made it.
    virtual void scrollViewDidScroll(ScrollView&) {}
    virtual void scrollViewDidEndDragging(ScrollView&, bool willDecelerate) {}
    /// The content has come to rest after a flick, an over-pull or a turned page.
    virtual void scrollViewDidEndDecelerating(ScrollView&) {}
    virtual void scrollViewDidEndScrollingAnimation(ScrollView&) {}
};

/// Shows a part of something larger, moved by drag, flick, wheel and keys.
///
/// What scrolls goes into `content()`; subviews of the scroll view itself stay where they are.
class ScrollView : public View {
public:
    explicit ScrollView(Qt::Orientations directions = Qt::Vertical);

    View* content() const { return content_; }
    void setScrollDelegate(ScrollViewDelegate* delegate) { scrollDelegate_ = delegate; }

    QSizeF contentSize() const { return contentSize_; }
    void setContentSize(QSizeF size);
    /// Room around the content that can be scrolled into sight. Content resting at its start stays there.
    QMarginsF contentInset() const { return inset_; }
    void setContentInset(const QMarginsF& inset, bool animated = false);

    /// The point of the content at the top left corner: beyond the limits during an over-pull.
    QPointF contentOffset() const { return offset_; }
    /// Kept within the limits. Ends a flick.
    void setContentOffset(QPointF offset, bool animated = false);
    QPointF minimumOffset() const;
    QPointF maximumOffset() const;
    /// The shortest way that shows `rect` of the content, or else its start.
    void scrollRectToVisible(const QRectF& rect, bool animated = false);
    void scrollToTop(bool animated = true);
    void flashScrollIndicators();

    bool isDragging() const { return dragging_; }
    bool isDecelerating() const { return motion_ == Movement::Coasting; }

    /// False leaves it to code alone.
    bool scrollEnabled = true;
    /// A drag may pull the content past its ends.
    bool bounces = true;
    /// So may the wheel, past the lower end and once it has rested there: for lists that load more by a pull.
    bool wheelPulls = false;
    /// Comes to rest on multiples of its size.
    bool pagingEnabled = false;
    bool showsScrollIndicator = true;

    bool wheel(const Wheel& wheel) override;
    bool keyPressed(const QKeyEvent& key) override;

protected:
    /// Before the delegate hears of it.
    virtual void didScroll() {}
    virtual void willBeginDragging() {}
    /// Changes the size and moves the offset with it, so that what is seen stays still and a drag or flick goes on.
    void resizeContent(QSizeF size, QPointF shift);
    QRectF visibleRect() const { return {offset_, size()}; }
    void setDirections(Qt::Orientations directions);
    /// The drag that scrolls.
    Gesture* panGesture() const { return pan_; }

    void geometryChange(const QRectF& now, const QRectF& before) override;
    void itemChange(ItemChange change, const ItemChangeData& data) override;

private:
    enum class Movement { None, Coasting, Scripted, Wheeling };

    void followPan(const PanGesture& pan, Gesture::Phase phase);
    void beginDrag();
    void dragBy(QPointF step);
    void endDrag(QPointF velocity);
    void coast(QPointF velocity);
    void glideTo(QPointF target, Movement movement);
    void finishMovement();
    void stopMoving();
    bool turnPage(int pages);
    QPointF pageNear(QPointF offset) const;
    bool scrollByKey(QPointF distance);

    void moveTo(QPointF offset);
    QPointF along(QPointF distance) const;
    QPointF clamped(QPointF offset) const;
    void keepWithinLimits();
    void placeIndicator();
    void revealFocus();

    Qt::Orientations directions_;
    PanGesture* pan_;
    View* content_;
    View* indicator_;
    ScrollViewDelegate* scrollDelegate_ = nullptr;
    QSizeF contentSize_{0, 0};
    QMarginsF inset_;
    QPointF offset_;
    /// Where the running glide ends.
    QPointF target_;
    Movement motion_ = Movement::None;
    bool dragging_ = false;
    bool wheelIsPulling_ = false;
    QMetaObject::Connection focusWatch_;
    Timer wheelRest_;
    Timer indicatorRest_;
    Lifetime moving_;
};
