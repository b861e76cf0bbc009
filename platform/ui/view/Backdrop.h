#pragma once

#include "ui/view/Theme.h"

#include <QPainterPath>

class QPainter;

enum Corner {
    TopLeftCorner = 1,
    TopRightCorner = 2,
    BottomLeftCorner = 4,
    BottomRightCorner = 8,
    TopCorners = TopLeftCorner | TopRightCorner,
    BottomCorners = BottomLeftCorner | BottomRightCorner,
    AllCorners = TopCorners | BottomCorners,
};

/// What is drawn behind a view's content. It costs the same at any size.
struct Backdrop {
    QColor fill = Color::clear;
    double radius = 0;
    int corners = AllCorners;
    QColor border = Color::clear;
    double borderWidth = 0;
    Shadow shadow;

    bool isPlain() const { return radius <= 0 && borderWidth <= 0 && shadow.opacity <= 0; }
    /// How far the shadow reaches beyond the rectangle.
    double overhang() const;
    QPainterPath outline(const QRectF& rect) const;
    void draw(QPainter& painter, const QRectF& rect) const;
    bool operator==(const Backdrop&) const = default;
};
