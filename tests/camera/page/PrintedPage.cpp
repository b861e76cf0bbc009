/*
 * Draws running text as a camera would see it, with a chosen point of one word at the centre of
 * the word box. photograph() first lays the words out in a column to learn where each one starts,
 * then paints them shifted by the aim and turned about it. Blur, shadow and noise follow in that
 * order, as passes over the pixels around the word box. The noise is seeded, so the same page
 * gives the same picture again with the same standard library.
 */
#include "testpage/PrintedPage.h"

#include <QPainter>

#include <random>

namespace {

// At the default size of 26 pixels a column is 624 pixels wide.
constexpr double kColumnInEms = 24;
// Baselines are 35.1 pixels apart at size 26, so the word box, 76 high, also shows parts of the
// neighbouring lines.
constexpr double kLeading = 1.35;

/// Only around the word box, which is all that is read.
constexpr QRect kSpoilt = PrintedPage::kWordBox.adjusted(-20, -20, 20, 20);

// Blurs along one direction with Gaussian weights. Called once across and once down, it gives a
// round blur for far fewer reads than a square of weights would take.
void blurAlong(QImage& image, QPoint direction, double deviation)
{
    // Reads come from a copy, because pixels already blurred would otherwise flow into their
    // neighbours.
    const QImage sharp = image.copy();
    // Weights beyond three deviations hardly count. The reach must stay within the 87 rows above
    // the spoilt area, or pixels outside the frame would be read.
    const int reach = static_cast<int>(std::ceil(3 * deviation));
    for (int y = kSpoilt.top(); y <= kSpoilt.bottom(); ++y) {
        for (int x = kSpoilt.left(); x <= kSpoilt.right(); ++x) {
            double red = 0, green = 0, blue = 0, total = 0;
            for (int step = -reach; step <= reach; ++step) {
                const double weight = std::exp(-step * step / (2 * deviation * deviation));
                const QRgb pixel = sharp.pixel(QPoint(x, y) + direction * step);
                red += weight * qRed(pixel);
                green += weight * qGreen(pixel);
                blue += weight * qBlue(pixel);
                total += weight;
            }
            // Dividing by the sum of the weights keeps an even area at its own colour.
            image.setPixel(x, y, qRgb(qRound(red / total), qRound(green / total), qRound(blue / total)));
        }
    }
}

/// The edge is soft, and leans by a quarter.
void castShadow(QImage& image, double share)
{
    constexpr double kEdge = 30;
    for (int y = kSpoilt.top(); y <= kSpoilt.bottom(); ++y) {
        for (int x = kSpoilt.left(); x <= kSpoilt.right(); ++x) {
            const QPointF way = QPointF(x, y) - QRectF(PrintedPage::kWordBox).center();
            // With a share of 0.6 the light is 0.7 at the aim, 1 from 15 pixels to its left and
            // 0.4 from 15 pixels to its right. Going 40 pixels down moves the edge 10 to the left.
            const double light = 1 - share * std::clamp(0.5 + (way.x() + way.y() / 4) / kEdge, 0.0, 1.0);
            const QRgb pixel = image.pixel(x, y);
            image.setPixel(x, y, qRgb(qRed(pixel) * light, qGreen(pixel) * light, qBlue(pixel) * light));
        }
    }
}

void addNoise(QImage& image, double deviation, unsigned seed)
{
    std::mt19937 random(seed);
    std::normal_distribution<double> grain(0, deviation);
    for (int y = kSpoilt.top(); y <= kSpoilt.bottom(); ++y) {
        for (int x = kSpoilt.left(); x <= kSpoilt.right(); ++x) {
            const QRgb pixel = image.pixel(x, y);
            // One shift is drawn per pixel and used for its three colours, so the grain is grey.
            const auto shifted = [shift = qRound(grain(random))](int level) {
                // Without the limits 250 + 10 would wrap round to 4 in qRgb(), a dark speck on
                // light paper.
                return std::clamp(level + shift, 0, 255);
            };
            image.setPixel(x, y, qRgb(shifted(qRed(pixel)), shifted(qGreen(pixel)), shifted(qBlue(pixel))));
        }
    }
}

} // namespace

// Splitting at spaces leaves punctuation on the words, so aimedAt() needs "“Nobody" with its
// quotation mark. Each piece of the literal but the last ends in a space to keep words apart.
QStringList PrintedPage::story()
{
    return QString(
               "On the morning after the storm a remarkable thing happened in our quiet village. The river, which "
               "had always hurried past the mill, stood perfectly still, and the children gathered along its banks "
               "to watch their own astonished faces. “Nobody should touch the water,” said the schoolmaster, who "
               "distrusted everything that his books had failed to mention; but the baker's youngest daughter "
               "borrowed a ladder, climbed down among the rushes (carefully, for her shoes were new) and walked "
               "across. By evening the journey had become fashionable! Farmers carried baskets of apples, cheese "
               "and honey to neighbours whom they had avoided for twenty years. Ancient quarrels about fences were "
               "forgotten, several marriages were proposed, and a modern philosopher arrived from the capital with "
               "instruments of polished brass. He measured the temperature, examined the bridge, questioned eleven "
               "witnesses, and published a magnificent explanation which proved that nothing unusual could possibly "
               "have occurred. Would anybody believe him? When autumn came the current returned, gently at first, "
               "bringing yellow leaves from the distant mountains. People still remember that summer with gratitude, "
               "and whenever thunder rolls above the valley they glance hopefully through their kitchen windows.")
        .split(' ');
}

PrintedPage PrintedPage::aimedAt(const QString& wordOfTheStory)
{
    // The word must match an entry exactly; otherwise the index is -1, which photograph() cannot
    // use.
    return {.aimed = story().indexOf(wordOfTheStory)};
}

QImage PrintedPage::photograph() const
{
    QFont font(family);
    font.setPixelSize(pixelSize);
    font.setHintingPreference(QFont::PreferNoHinting);
    const QFontMetricsF metrics(font);
    QList<QPointF> places;
    QPointF pen;
    for (const QString& word : words) {
        // The space after a word is not counted here, so a word may end right at the column's
        // edge.
        if (pen.x() + metrics.horizontalAdvance(word) > kColumnInEms * pixelSize)
            pen = {0, pen.y() + kLeading * pixelSize};
        places.append(pen);
        pen.rx() += metrics.horizontalAdvance(word + ' ');
    }
    // The aim is half the x-height above the baseline. For a word 100 pixels wide, a miss of 0.25
    // puts it 75 pixels from the word's start.
    const QPointF aim = places.at(aimed) + QPointF(metrics.horizontalAdvance(words[aimed]) * (0.5 + miss.x()),
                                                   -metrics.xHeight() / 2 + miss.y() * pixelSize);

    QImage frame(kFrame, QImage::Format_RGB32);
    frame.fill(paper);
    {
        // The painter has to end before the passes below change the frame's pixels directly.
        QPainter painter(&frame);
        painter.setFont(font);
        painter.setPen(ink);
        // The origin moves to the box's centre before the turn, so the page turns about the aim
        // and the aimed point stays in place.
        painter.translate(QRectF(kWordBox).center());
        painter.rotate(degreesAskew);
        for (qsizetype index = 0; index < words.size(); ++index)
            painter.drawText(places[index] - aim, words[index]);
    }
    if (blur > 0) {
        blurAlong(frame, {1, 0}, blur);
        blurAlong(frame, {0, 1}, blur);
    }
    if (shadow > 0)
        castShadow(frame, shadow);
    // Noise comes last, since blur would smooth the grain away. The aimed index is the seed, which
    // gives other words other grain.
    if (noise > 0)
        addNoise(frame, noise, aimed);
    return frame;
}
