#pragma once

#include <QQuickItem>

/// Narrows an item as a turn around its upright middle line would. It has no perspective, which the software renderer
/// could not draw.
class FlipTransform : public QQuickTransform {
public:
    explicit FlipTransform(QQuickItem& item) : QQuickTransform(&item), item_(item)
    {
        appendToItem(&item);
        connect(&item, &QQuickItem::widthChanged, this, [this] { update(); });
    }

    double degrees() const { return degrees_; }
    void setDegrees(double degrees)
    {
        degrees_ = degrees;
        update();
    }

    void applyTo(QMatrix4x4* matrix) const override
    {
        const auto middle = float(item_.width() / 2);
        matrix->translate(middle, 0);
        matrix->scale(float(std::cos(qDegreesToRadians(degrees_))), 1);
        matrix->translate(-middle, 0);
    }

private:
    QQuickItem& item_;
    double degrees_ = 0;
};
