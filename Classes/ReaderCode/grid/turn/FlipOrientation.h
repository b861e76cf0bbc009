#pragma once

#include <QPointF>
#include <QSizeF>

/// Which way a page turns: a half that swings about the middle, or a corner that curls.
enum class FlipOrientation {
    FlipL2R,
    FlipR2L,
    FlipU2D,
    FlipD2U,
    FlipU2DPhysics, ///< overshoots and bounces
    BookL2RBottom,
    BookL2RTop,
    BookR2LBottom,
    BookR2LTop,
};

enum class FlipDirection { L2R, R2L, U2D, D2U };

constexpr bool isCurl(FlipOrientation orientation)
{
    return orientation >= FlipOrientation::BookL2RBottom;
}

constexpr FlipDirection directionOf(FlipOrientation orientation)
{
    using enum FlipOrientation;
    switch (orientation) {
    case FlipL2R:
    case BookL2RBottom:
    case BookL2RTop: return FlipDirection::L2R;
    case FlipU2D:
    case FlipU2DPhysics: return FlipDirection::U2D;
    case FlipD2U: return FlipDirection::D2U;
    default: return FlipDirection::R2L;
    }
}

/// Every curl is a mirror image of the one from the bottom right corner. Leads from either to the other.
constexpr QPointF mirrored(QPointF point, FlipOrientation curl, QSizeF page)
{
    const bool left = directionOf(curl) == FlipDirection::L2R;
    const bool top = curl == FlipOrientation::BookL2RTop || curl == FlipOrientation::BookR2LTop;
    return {left ? page.width() - point.x() : point.x(), top ? page.height() - point.y() : point.y()};
}

constexpr QPointF cornerOf(FlipOrientation curl, QSizeF page)
{
    return mirrored({page.width(), page.height()}, curl, page);
}

/// Where the corner lies once the page has turned: about the far edge, or about the middle of two columns.
constexpr QPointF landingOf(FlipOrientation curl, QSizeF page, bool columnStyle)
{
    return mirrored({columnStyle ? 0 : -page.width(), page.height()}, curl, page);
}
