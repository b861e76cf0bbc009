#include "ui/lists/ZoomView.h"

ZoomView::ZoomView() : ScrollView(Qt::Horizontal | Qt::Vertical)
{
    bounces = false;
    showsScrollIndicator = false;
    doubleTap_ = addGesture<TapGesture>([this] { zoomTo(zoom_ > 1 ? 1 : doubleTapZoom, doubleTap_->location()); }, 2);
    addGesture<PinchGesture>([this](double factor, QPointF centre) { zoomTo(zoom_ * factor, centre); });
}

void ZoomView::setZoomedView(View* view, QSizeF shape)
{
    zoomed_ = view;
    shape_ = shape;
    content()->addSubview(view);
    zoomTo(1);
}

void ZoomView::zoomTo(double zoom, QPointF anchor)
{
    if (!zoomed_ || shape_.isEmpty())
        return;
    const double before = std::exchange(zoom_, std::clamp(zoom, smallestZoom, largestZoom));
    const QPointF inZoomed = (contentOffset() + anchor - zoomed_->frame().topLeft()) * (zoom_ / before);
    const QSizeF shown = shape_.scaled(size() * zoom_, Qt::KeepAspectRatio);
    const QSizeF margins = (shown.expandedTo(size()) - shown) / 2;
    zoomed_->setFrame({QPointF(std::round(margins.width()), std::round(margins.height())), shown});
    setContentSize(shown);
    setContentOffset(zoomed_->frame().topLeft() + inZoomed - anchor);
}

void ZoomView::geometryChange(const QRectF& now, const QRectF& before)
{
    ScrollView::geometryChange(now, before);
    if (now.size() != before.size())
        zoomTo(1);
}
