#pragma once

#include "ui/view/View.h"

/// A view that can be pressed, by touch or, once Tab has reached it, by Space and Return.
/// It answers on at least 44 × 44 points, however small it looks.
class Control : public View {
public:
    Control();

    /// The touch ended inside. The control may be disposed of from here.
    std::function<void()> onTap;
    std::function<void()> onTouchDown;
    /// Highlighted, selected or enabled has changed: for controls put together from other views.
    std::function<void()> onStateChanged;

    bool isEnabled() const { return enabled_; }
    void setEnabled(bool enabled);
    bool isSelected() const { return selected_; }
    void setSelected(bool selected);
    bool isHighlighted() const { return highlighted_; }

    /// What a tap does.
    virtual void activate();

    View* hitTest(QPointF point) override;
    bool touchBegan(const Touch& touch) override;
    void touchMoved(const Touch& touch) override;
    void touchEnded(const Touch& touch) override;
    void touchCancelled(const Touch& touch) override;
    bool takesTaps() const override { return true; }
    QAccessible::State accessibleState() const override;

protected:
    virtual void stateChanged();
    bool pointInside(QPointF point) const override;
    void keyPressEvent(QKeyEvent* event) override;
    void focusInEvent(QFocusEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;

private:
    void setHighlighted(bool highlighted);

    View* focusRing_ = nullptr;
    bool enabled_ = true;
    bool selected_ = false;
    bool highlighted_ = false;
};
