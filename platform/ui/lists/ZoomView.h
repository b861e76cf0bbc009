#pragma once

#include "ui/lists/ScrollView.h"

/// Shows one view fitted into its bounds and centred. A pinch, Ctrl with the wheel or a double tap enlarges it.
class ZoomView : public ScrollView {
public:
    ZoomView();

    /// Takes `view` into its content, fitted. `shape` gives its proportions.
    void setZoomedView(View* view, QSizeF shape);

    /// 1 is fitted.
    double zoomScale() const { return zoom_; }
    /// What is under `anchor`, a point of this view, stays there.
    void zoomTo(double zoom, QPointF anchor = {});

    void setZoomsByDoubleTap(bool zooms) { doubleTap_->enabled = zooms; }

    double smallestZoom = 1;
    double largestZoom = 3;
    double doubleTapZoom = 2;

protected:
    void geometryChange(const QRectF& now, const QRectF& before) override;

private:
    View* zoomed_ = nullptr;
    QSizeF shape_;
    TapGesture* doubleTap_;
    double zoom_ = 1;
};
