#include "camera/recognition/EvenLight.h"

#include <cmath>
#include <span>

namespace {

/// Wider than a stroke, so that each holds some paper, and narrow enough to follow the edge of a shadow.
constexpr int kTile = 12;

/// One pixel for each tile: the level that `share` of its pixels stay below.
QImage tilesOf(const QImage& grey, double share)
{
    QImage tiles((grey.width() + kTile - 1) / kTile, (grey.height() + kTile - 1) / kTile, QImage::Format_Grayscale8);
    std::vector<uchar> levels;
    for (int row = 0; row < tiles.height(); ++row) {
        for (int column = 0; column < tiles.width(); ++column) {
            const QRect tile = QRect(column * kTile, row * kTile, kTile, kTile) & grey.rect();
            levels.clear();
            for (int y = tile.top(); y <= tile.bottom(); ++y) {
                const uchar* line = grey.constScanLine(y);
                levels.insert(levels.end(), line + tile.left(), line + tile.right() + 1);
            }
            const auto wanted = levels.begin() + static_cast<int>((levels.size() - 1) * share);
            std::ranges::nth_element(levels, wanted);
            tiles.scanLine(row)[column] = *wanted;
        }
    }
    return tiles;
}

/// The same for light print; black where a tile holds nothing but paper.
QImage lightPrintOf(const QImage& grey)
{
    const QImage paper = tilesOf(grey, 0.5);
    QImage print = tilesOf(grey, 0.98);
    for (int row = 0; row < print.height(); ++row) {
        const std::span line(print.scanLine(row), print.width());
        std::ranges::transform(line, std::span(paper.constScanLine(row), line.size()), line.begin(),
                               [](int level, int ground) { return level > 2 * ground ? level : 0; });
    }
    return print;
}

uchar brightestIn(const QImage& tiles, const QRect& part)
{
    uchar brightest = 0;
    for (int row = part.top(); row <= part.bottom(); ++row) {
        const uchar* line = tiles.constScanLine(row);
        brightest = std::max(brightest, *std::max_element(line + part.left(), line + part.right() + 1));
    }
    return brightest;
}

/// Each tile as bright as the print around it, and where there is none, as the brightest of all.
QImage spread(const QImage& print)
{
    const uchar brightest = brightestIn(print, print.rect());
    QImage wide = print;
    for (int row = 0; row < print.height(); ++row) {
        for (int column = 0; column < print.width(); ++column) {
            const uchar level = brightestIn(print, QRect(column - 1, row - 1, 3, 3) & print.rect());
            wide.scanLine(row)[column] = level > 0 ? level : brightest;
        }
    }
    return wide;
}

QImage stretched(const QImage& tiles, QSize size)
{
    return tiles.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation)
        .convertToFormat(QImage::Format_Grayscale8);
}

/// Print covers less than the paper between it, so what departs furthest from its surroundings is ink.
bool isPrintLight(const QImage& grey)
{
    const QImage around = stretched(stretched(grey, (grey.size() / (3 * kTile)).expandedTo({1, 1})), grey.size());
    double skew = 0;
    for (int y = 0; y < grey.height(); ++y) {
        for (int x = 0; x < grey.width(); ++x)
            skew += std::pow(grey.constScanLine(y)[x] - around.constScanLine(y)[x], 3);
    }
    return skew > 0;
}

} // namespace

QImage underEvenLight(const QImage& picture)
{
    QImage grey = picture.convertToFormat(QImage::Format_Grayscale8);
    const bool light = isPrintLight(grey);
    // What is white under any light: the paper, or else the print.
    const QImage tiles = light ? spread(lightPrintOf(grey)) : tilesOf(grey, 0.9);
    const QImage white = stretched(tiles, tiles.size() * kTile);
    for (int y = 0; y < grey.height(); ++y) {
        const std::span line(grey.scanLine(y), grey.width());
        std::ranges::transform(line, std::span(white.constScanLine(y), line.size()), line.begin(),
                               [](int level, int full) { return std::min(level * 255 / std::max(full, 1), 255); });
    }
    if (light)
        grey.invertPixels();
    return grey;
}
