#pragma once

#include "core/Lifetime.h"
#include "ui/controls/ImageMosaic.h"

#include <QCache>
#include <QImage>

struct Coordinate;

/// The picture of the world, in squares that are drawn in the background: a coast has too many points for one frame.
/// Until a square is ready, a part of a coarser one stands in for it.
class MapTiles {
public:
    /// The side of a square in points, and of the whole world at level 0.
    static constexpr double kSide = 256;

    /// In Mercator's projection, on a world of the size 1 × 1.
    static QPointF projected(Coordinate place);

    /// `onReady`: a better square has come, so `piecesIn` would answer anew.
    explicit MapTiles(std::function<void()> onReady);

    /// What fills `rect` with the world whose corner is at `origin`. It repeats to the left and to the right.
    std::vector<ImageMosaic::Piece> piecesIn(const QRectF& rect, QPointF origin, double zoomLevel);

private:
    struct Key {
        int level = 0;
        int column = 0;
        int row = 0;

        bool operator==(const Key&) const = default;
        friend size_t qHash(const Key& key, size_t seed) { return qHashMulti(seed, key.level, key.column, key.row); }
    };

    static QImage render(Key key, int pixels);
    ImageMosaic::Piece pieceFor(Key key, const QRectF& place);
    void request(Key key);

    std::function<void()> onReady_;
    QCache<Key, QImage> tiles_;
    bool rendering_ = false;
    Lifetime lifetime_;
};
