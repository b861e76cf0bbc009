#pragma once

#include "core/Lifetime.h"

#include <QCache>
#include <QImage>

class QPainter;
struct Coordinate;

/// The picture of the world, in squares that are drawn in the background: a coast has too many points for one frame.
/// Until a square is ready, a part of a coarser one stands in for it.
class MapTiles {
public:
    /// The side of a square in points, and of the whole world at level 0.
    static constexpr double kSide = 256;

    /// In Mercator's projection, on a world of the size 1 × 1.
    static QPointF projected(Coordinate place);

    /// `onReady` asks for another `draw`.
    explicit MapTiles(std::function<void()> onReady);

    /// Fills `rect` with the world whose corner is at `origin`. It repeats to the left and to the right.
    void draw(QPainter& painter, const QRectF& rect, QPointF origin, double zoomLevel);

private:
    struct Key {
        int level = 0;
        int column = 0;
        int row = 0;

        bool operator==(const Key&) const = default;
        friend size_t qHash(const Key& key, size_t seed) { return qHashMulti(seed, key.level, key.column, key.row); }
    };

    static QImage render(Key key, int pixels);
    void drawTile(QPainter& painter, const QRectF& place, Key key);
    void request(Key key);

    std::function<void()> onReady_;
    QCache<Key, QImage> tiles_;
    bool rendering_ = false;
    Lifetime lifetime_;
};
