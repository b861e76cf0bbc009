#include "ui/view/Backdrop.h"

#include <QPainter>

#include <cmath>

namespace {

/// Shells of falling strength around the outline add up to a blur.
void drawShadow(QPainter& painter, const Backdrop& backdrop, const QRectF& rect)
{
    const Shadow& shadow = backdrop.shadow;
    const int shells = std::max(2, qRound(shadow.blur * 2));
    painter.save();
    if (backdrop.fill.alpha() < 255) {
        QPainterPath around;
        const double reach = backdrop.overhang();
        around.addRect(rect.adjusted(-reach, -reach, reach, reach));
        painter.setClipPath(around.subtracted(backdrop.outline(rect)), Qt::IntersectClip);
    }
    for (int shell = 0; shell < shells; ++shell) {
        const double place = (shell + 0.5) / shells;
        const double grow = shadow.blur * (2 * place - 1);
        const double weight = 2 * std::pow(std::sin(place * M_PI), 2) / shells;
        const Backdrop shape{.radius = std::max(0.0, backdrop.radius + grow)};
        painter.fillPath(shape.outline(rect.adjusted(-grow, -grow, grow, grow).translated(0, shadow.offsetY)),
                         Color::withOpacity(Color::black, shadow.opacity * weight));
    }
    painter.restore();
}

} // namespace

double Backdrop::overhang() const
{
    return shadow.opacity > 0 ? shadow.blur + std::abs(shadow.offsetY) : 0;
}

QPainterPath Backdrop::outline(const QRectF& rect) const
{
    const double diameter = std::max(0.0, std::min({2 * radius, rect.width(), rect.height()}));
    QPainterPath path;
    const auto turn = [&](Corner corner, QPointF point, QPointF inwards, double angle) {
        const double size = corners & corner ? diameter : 0;
        const QRectF circle = QRectF(point, point + inwards * size).normalized();
        if (path.elementCount() == 0)
            path.moveTo(point + QPointF(0, size / 2));
        if (size > 0)
            path.arcTo(circle, angle, -90);
        else
            path.lineTo(point);
    };
    turn(TopLeftCorner, rect.topLeft(), {1, 1}, 180);
    turn(TopRightCorner, rect.topRight(), {-1, 1}, 90);
    turn(BottomRightCorner, rect.bottomRight(), {-1, -1}, 0);
    turn(BottomLeftCorner, rect.bottomLeft(), {1, -1}, 270);
    path.closeSubpath();
    return path;
}

void Backdrop::draw(QPainter& painter, const QRectF& rect) const
{
    painter.setRenderHint(QPainter::Antialiasing);
    if (shadow.opacity > 0)
        drawShadow(painter, *this, rect);
    painter.fillPath(outline(rect), fill);
    if (borderWidth > 0) {
        const double half = borderWidth / 2;
        const Backdrop inner{.radius = radius - half, .corners = corners};
        painter.strokePath(inner.outline(rect.adjusted(half, half, -half, -half)),
                           QPen(border, borderWidth, Qt::SolidLine, Qt::FlatCap, Qt::MiterJoin));
    }
}
