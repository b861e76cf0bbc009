#include "ui/view/private/ViewNode.h"

#include <QPainter>
#include <QQuickWindow>
#include <QSGImageNode>
#include <QSGRectangleNode>

#include <cmath>

namespace {

/// A stretch of the small picture and where it is shown, in device pixels.
struct Slice {
    int source;
    int sourceLength;
    int target;
    int targetLength;
};

constexpr int kMiddle = 2;

std::vector<Slice> slices(int length, int cap, int overhang)
{
    if (length <= 2 * cap + kMiddle)
        return {{0, length + 2 * overhang, -overhang, length + 2 * overhang}};
    const int end = cap + overhang;
    return {{0, end, -overhang, end}, {end, kMiddle, cap, length - 2 * cap}, {end + kMiddle, end, length - cap, end}};
}

} // namespace

ViewNode::ViewNode(QQuickWindow& window) : window_(window), backdropNodes_(new QSGTransformNode)
{
    appendChildNode(backdropNodes_);
}

ViewNode::~ViewNode()
{
    clearBackdrop();
}

void ViewNode::setBackdrop(const Backdrop& backdrop, QSizeF size)
{
    const double scale = Metric::scale();
    // Rounding up leaves no gap between neighbours whose places were snapped.
    const QSize pixels(qCeil(size.width() * scale - 0.01), qCeil(size.height() * scale - 0.01));
    if (backdrop == backdrop_ && pixels == pixels_)
        return;
    backdrop_ = backdrop;
    pixels_ = pixels;
    clearBackdrop();
    if (pixels.isEmpty())
        return;
    if (!backdrop.isPlain()) {
        addSlices(backdrop, pixels);
    } else if (backdrop.fill.alpha() > 0) {
        QSGRectangleNode* rectangle = window_.createRectangleNode();
        rectangle->setRect({QPointF(), QSizeF(pixels) / scale});
        // The software renderer counts in whole points: it paints over an opaque line that is thinner when something
        // behind it changes, and leaves a gap. One that is not quite opaque it draws again.
        QColor fill = backdrop.fill;
        if (std::min(size.width(), size.height()) < 1)
            fill.setAlpha(std::min(fill.alpha(), 254));
        rectangle->setColor(fill);
        backdropNodes_->appendChildNode(rectangle);
    }
}

/// Only the corners are drawn; what lies between them is stretched, so a card of any height costs a few pixels.
void ViewNode::addSlices(const Backdrop& given, QSize pixels)
{
    const double scale = Metric::scale();
    // Half a pixel more would only be a pale second line.
    Backdrop backdrop = given;
    backdrop.borderWidth = Metric::snapped(given.borderWidth);
    const int overhang = qCeil(backdrop.overhang() * scale);
    const int cap = qCeil(std::max(backdrop.radius, backdrop.borderWidth) * scale) + overhang + 1;
    const QSize drawn = pixels.boundedTo({2 * cap + kMiddle, 2 * cap + kMiddle});

    QImage image(drawn + QSize(2 * overhang, 2 * overhang), QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    {
        QPainter painter(&image);
        painter.translate(overhang, overhang);
        painter.scale(scale, scale);
        backdrop.draw(painter, {QPointF(), QSizeF(drawn) / scale});
    }
    backdropTexture_.reset(window_.createTextureFromImage(image));

    for (const Slice& row : slices(pixels.height(), cap, overhang)) {
        for (const Slice& column : slices(pixels.width(), cap, overhang)) {
            QSGImageNode* node = window_.createImageNode();
            node->setTexture(backdropTexture_.get());
            node->setSourceRect(column.source, row.source, column.sourceLength, row.sourceLength);
            node->setRect(column.target / scale, row.target / scale, column.targetLength / scale,
                          row.targetLength / scale);
            backdropNodes_->appendChildNode(node);
        }
    }
}

void ViewNode::clearBackdrop()
{
    while (QSGNode* node = backdropNodes_->firstChild())
        delete node;
    backdropTexture_.reset();
}

void ViewNode::setContent(const QImage& image)
{
    delete std::exchange(content_, nullptr);
    if (image.isNull())
        return;
    content_ = window_.createImageNode();
    content_->setTexture(window_.createTextureFromImage(image));
    content_->setOwnsTexture(true);
    content_->setFiltering(QSGTexture::Linear);
    content_->setSourceRect(image.rect());
    content_->setRect({QPointF(), image.deviceIndependentSize()});
    appendChildNode(content_);
}
