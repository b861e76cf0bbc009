/*
 * Draws a world map as square tiles on a queue of its own and hands out the pieces that cover a
 * view. piecesIn() finds the tiles in sight, and pieceFor() takes each from the cache or, until it
 * is there, cuts the same part from a coarser one. Missing tiles are requested on the way, and
 * onReady_ is called when one is done. The owner must then ask for the pieces again, which also
 * requests the next tile.
 */
#include "ui/controls/private/MapTiles.h"

#include "core/Files.h"
#include "core/Json.h"
#include "core/Paths.h"
#include "core/SerialQueue.h"
#include "ui/controls/MapView.h"

#include <QPainter>
#include <QtMath>

namespace {

constexpr int kTilesKept = 48;

struct Coast {
    QPolygonF line;
    // The bounds of `line`, worked out once so that render() can pass over coasts outside its
    // tile.
    QRectF box;
};

QList<Coast> readCoasts()
{
    QList<Coast> coasts;
    for (const QJsonValue& ring : Json::parse(Files::read(Paths::resources("world.json")).value_or("")).toArray()) {
        const QJsonArray degrees = ring.toArray();
        QPolygonF line;
        // The file has longitude before latitude, so each pair is swapped. An odd number at the
        // end is left out.
        for (qsizetype index = 0; index + 1 < degrees.size(); index += 2)
            line.append(MapTiles::projected({degrees[index + 1].toDouble(), degrees[index].toDouble()}));
        const QRectF box = line.boundingRect();
        // A ring from 0.95 to 1.05 gets a turn of -1 below, and so a copy from -0.05 to 0.05.
        coasts.append({line, box});
        // What reaches past the date line shows at the other edge.
        if (const int turn = (box.left() < 0) - (box.right() > 1))
            coasts.append({line.translated(turn, 0), box.translated(turn, 0)});
    }
    return coasts;
}

/// Far from any coast, nothing else shows that the map moves.
void drawGraticule(QPainter& painter, int level)
{
    const int step = level < 3 ? 30 : level < 5 ? 10 : 2;
    for (int degrees = -180; degrees <= 180; degrees += step) {
        // One point serves two lines: its x is the meridian and its y the parallel of that many
        // degrees. From 85 on projected() clamps the latitude, so those parallels would all fall
        // on the map's edge and are left out.
        const QPointF crossing = MapTiles::projected({double(degrees), double(degrees)});
        painter.drawLine(QLineF(crossing.x(), 0, crossing.x(), 1));
        if (std::abs(degrees) < 85)
            painter.drawLine(QLineF(0, crossing.y(), 1, crossing.y()));
    }
}

SerialQueue& mapQueue()
{
    // Never deleted, so it does not depend on the order in which statics are destroyed at exit.
    static auto* const queue = new SerialQueue("map");
    return *queue;
}

} // namespace

QPointF MapTiles::projected(Coordinate place)
{
    // Mercator on a square with sides of 1, where y grows southwards: longitude 90 on the equator
    // gives (0.75, 0.5), and 60° north has a y of about 0.29. Towards the poles y would grow
    // without limit, hence the clamp.
    const double latitude = qDegreesToRadians(std::clamp(place.latitude, -85.0, 85.0));
    return {place.longitude / 360 + 0.5, 0.5 - std::asinh(std::tan(latitude)) / (2 * M_PI)};
}

MapTiles::MapTiles(std::function<void()> onReady) : onReady_(std::move(onReady)), tiles_(kTilesKept) {}

std::vector<ImageMosaic::Piece> MapTiles::piecesIn(const QRectF& rect, QPointF origin, double zoomLevel)
{
    // One request is taken at a time, so asking here first puts this tile before the others.
    // pieceFor() falls back on it when nothing finer is there.
    if (!tiles_.object({}))
        request({});
    const int level = qRound(zoomLevel);
    const int count = 1 << level;
    // Tiles are stretched between whole levels: zoom 3.4 shows level 3 at about 1.32 times kSide,
    // zoom 3.6 shows level 4 at about 0.76.
    const double side = kSide * std::exp2(zoomLevel - level);
    const auto cornerOf = [&](int column, int row) {
        // Corners are snapped, not sizes, so neighbours share the same edge and no gap opens
        // between them.
        return QPointF(Metric::snapped(origin.x() + column * side), Metric::snapped(origin.y() + row * side));
    };
    const QPointF first = (rect.topLeft() - origin) / side, last = (rect.bottomRight() - origin) / side;
    std::vector<ImageMosaic::Piece> pieces;
    // Rows end at the top and bottom of the map, while columns run on around the world.
    for (int row = std::max(0, qFloor(first.y())); row < std::min<double>(last.y(), count); ++row) {
        for (int column = qFloor(first.x()); column < last.x(); ++column) {
            // With 8 columns, column -1 takes the picture of column 7 but keeps its own place on
            // the left. Adding `count` is needed because % gives a negative result for a negative
            // column.
            pieces.push_back(pieceFor({level, (column % count + count) % count, row},
                                      {cornerOf(column, row), cornerOf(column + 1, row + 1)}));
        }
    }
    return pieces;
}

ImageMosaic::Piece MapTiles::pieceFor(Key key, const QRectF& place)
{
    if (!tiles_.contains(key))
        request(key);
    // Climbs to coarser levels until a tile is found. Column 13 lies two levels up in column 3, as
    // the second of four parts (13 % 4 = 1), so a quarter of that tile's width is enlarged to fill
    // the place.
    for (int up = 0; up <= key.level; ++up) {
        if (const QImage* tile = tiles_.object({key.level - up, key.column >> up, key.row >> up})) {
            const int parts = 1 << up;
            const double part = double(tile->width()) / parts;
            return {*tile, {key.column % parts * part, key.row % parts * part, part, part}, place};
        }
    }
    return {};
}

/// One at a time, so that nothing is drawn that has left the screen while it waited.
void MapTiles::request(Key key)
{
    // A request made while another is running is dropped, not queued; a later piecesIn() asks
    // again for what is still missing.
    if (std::exchange(rendering_, true))
        return;
    // The scale is read here, before the work is handed over, so the queue gets plain values and
    // touches no member.
    mapQueue().run(
        lifetime_, [key, pixels = qRound(kSide * Metric::scale())] { return render(key, pixels); },
        [this, key](QImage tile) {
            // Must come before onReady_(), so that a piecesIn() called from there can request the
            // next tile.
            rendering_ = false;
            tiles_.insert(key, new QImage(std::move(tile)));
            onReady_();
        });
}

QImage MapTiles::render(Key key, int pixels)
{
    // Read with the first tile, so on the map queue, and kept for all later ones.
    static const auto* const coasts = new QList<Coast>(readCoasts());
    // The part of the unit square that a tile covers: at level 3 it is 1/8, so column 5 reaches
    // from 0.625 to 0.75.
    const double extent = std::exp2(-key.level);
    const QRectF part(key.column * extent, key.row * extent, extent, extent);

    QImage tile(pixels, pixels, QImage::Format_RGB32);
    tile.fill(Color::water);
    QPainter painter(&tile);
    painter.setRenderHint(QPainter::Antialiasing);
    // From here on everything is drawn in the unit square. The painter applies the later call
    // first: it takes off the tile's corner, then enlarges `extent` to the full number of pixels.
    painter.scale(pixels / extent, pixels / extent);
    painter.translate(-part.topLeft());
    // A width of 0 stays one pixel at any scale; another width would be enlarged with the map.
    painter.setPen(QPen(Color::withOpacity(Color::drawing, key.level < 3 ? 0.5 : 1), 0));
    painter.setBrush(Color::land);
    for (const Coast& coast : *coasts) {
        if (coast.box.intersects(part))
            painter.drawPolygon(coast.line);
    }
    painter.setPen(QPen(Color::withOpacity(Color::title, 0.2), 0));
    drawGraticule(painter, key.level);
    // The painter has to let go of the image before it is returned.
    painter.end();
    return tile;
}
