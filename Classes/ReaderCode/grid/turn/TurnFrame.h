#pragma once

#include <QColor>
#include <QPointF>
#include <QSizeF>
#include <QtMath>

#include <vector>

/// One picture of a turning page, as triangles in the view's points.
struct TurnFrame {
    /// The page that is uncovered, the page that turns, a page passed over, or the vertices' own colours.
    enum class Paint { Bottom, Top, Middle, Tint };

    struct Vertex {
        QPointF place;
        /// The point of the picture that shows here, from 0 to 1.
        QPointF source;
        QRgb tint = 0;
    };

    struct Piece {
        Paint paint;
        std::vector<Vertex> triangles;
        /// Every pixel is where it is in the picture. Such a piece needs no smoothing, which is dear without a graphics
        /// card.
        bool liesInPlace = false;

        /// A convex polygon.
        void addFan(const std::vector<Vertex>& corners)
        {
            for (size_t index = 2; index < corners.size(); ++index)
                triangles.insert(triangles.end(), {corners[0], corners[index - 1], corners[index]});
        }
    };

    Piece& add(Paint paint) { return pieces.emplace_back(Piece{paint}); }

    /// Back to front.
    std::vector<Piece> pieces;
    /// No ground shows between them.
    bool fillsView = false;
};

/// Where a point shows that stands `height` above a page, to an eye that sees half the page's width under `halfAngle`.
inline QPointF inPerspective(QPointF point, double height, QSizeF page, double halfAngle)
{
    const QPointF middle(page.width() / 2, page.height() / 2);
    const double eye = middle.x() / std::tan(qDegreesToRadians(halfAngle));
    // Half of a very tall page would reach the eye.
    return middle + (point - middle) * eye / std::max(eye - height, eye / 10);
}

inline QRgb withAlpha(QColor color, double alpha)
{
    return qRgba(color.red(), color.green(), color.blue(), qRound(255 * std::clamp(alpha, 0.0, 1.0)));
}
