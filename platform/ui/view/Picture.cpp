/*
 * Keeps a picture as a shared painting function with a size, a tint and a pressed flag, and runs
 * the function when the picture is drawn. The modifiers copy the value and change one field, so
 * copies share the painting. A pressed picture is first turned into an image by toImage(), which
 * calls draw() again on an unpressed copy. Icons are rendered at their exact pixel size and
 * cached.
 */
#include "ui/view/Picture.h"

#include "core/Paths.h"
#include "ui/view/PictureTable.h"

#include <QCache>
#include <QPainter>
#include <QSvgRenderer>

namespace {

QImage blankImage(QSize pixels)
{
    QImage image(pixels, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    return image;
}

void recolor(QImage& image, QColor color, QPainter::CompositionMode mode)
{
    QPainter painter(&image);
    painter.setCompositionMode(mode);
    painter.fillRect(image.rect(), color);
}

QImage iconImage(const QString& name, int pixels, QColor color)
{
    static QCache<QString, QImage> cache(400);
    const QString key = QString("%1 %2 %3").arg(name).arg(pixels).arg(color.rgba());
    if (const QImage* known = cache.object(key))
        return *known;

    QImage image = blankImage({pixels, pixels});
    QSvgRenderer drawing(Paths::resources("icons/" + name + ".svg"));
    // A missing drawing is reported, but its blank image is cached too, so the report is not
    // repeated while the entry lasts.
    if (!drawing.isValid())
        PictureTable::onMissing(name);
    {
        // This painter must end before recolor() opens another on the same image.
        QPainter painter(&image);
        drawing.render(&painter);
    }
    recolor(image, color, QPainter::CompositionMode_SourceIn);
    cache.insert(key, new QImage(image));
    return image;
}

double pixelsPerPoint(const QPainter& painter)
{
    const QTransform transform = painter.deviceTransform();
    // The length of the transformed x axis, so rotation does not matter: doubled and turned by 90
    // degrees, m11 is 0 and m12 is 2, which gives 2.
    return std::hypot(transform.m11(), transform.m12());
}

} // namespace

Picture::Picture(QSizeF size, Painting painting)
    : size_(size), painting_(std::make_shared<const Painting>(std::move(painting)))
{
}

Picture::Picture(const QImage& image)
{
    if (image.isNull())
        return;
    *this = Picture(image.deviceIndependentSize(), [image](QPainter& painter, const QRectF& rect, QColor tint) {
        // A photo 400 pixels wide is scaled beforehand for 200 pixels (300 < 400), but not for 300
        // (450).
        QImage shown = image;
        // The painter's own filter only looks at four pixels, which makes a much smaller photo grainy.
        if (const QSize pixels = (rect.size() * pixelsPerPoint(painter)).toSize(); pixels.width() * 1.5 < image.width())
            shown = image.scaled(pixels, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
        if (tint.isValid()) {
            // SourceIn keeps the alpha and replaces the colour, so the format needs an alpha
            // channel.
            shown.convertTo(QImage::Format_ARGB32_Premultiplied);
            recolor(shown, tint, QPainter::CompositionMode_SourceIn);
        }
        painter.drawImage(rect, shown);
    });
}

Picture Picture::named(const QString& name)
{
    return PictureTable::shared().picture(name);
}

Picture Picture::icon(const QString& name, double size, QColor color)
{
    return Picture({size, size}, [name, color](QPainter& painter, const QRectF& rect, QColor tint) {
        const double scale = pixelsPerPoint(painter);
        const int pixels = qRound(std::min(rect.width(), rect.height()) * scale);
        if (pixels <= 0)
            return;
        // Back from whole pixels to points, so that image and screen pixels match: 24.3 points at
        // scale 2 become 49 pixels, or 24.5 points.
        const double side = pixels / scale;
        const QPointF corner = rect.center() - QPointF(side, side) / 2;
        painter.drawImage(QRectF(Metric::snapped(corner.x()), Metric::snapped(corner.y()), side, side),
                          iconImage(name, pixels, tint.isValid() ? tint : color));
    });
}

Picture Picture::tinted(QColor color) const
{
    Picture copy = *this;
    copy.tint_ = color;
    return copy;
}

Picture Picture::resized(QSizeF size) const
{
    Picture copy = *this;
    copy.size_ = size;
    return copy;
}

Picture Picture::pressed() const
{
    Picture copy = *this;
    copy.pressed_ = true;
    return copy;
}

void Picture::draw(QPainter& painter, const QRectF& rect) const
{
    if (isNull() || rect.isEmpty())
        return;
    painter.save();
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    if (pressed_) {
        Picture plain = resized(rect.size());
        // Without this, toImage() and draw() would call each other without end.
        plain.pressed_ = false;
        QImage image = plain.toImage(pixelsPerPoint(painter));
        // SourceAtop darkens what is painted and leaves transparent parts transparent.
        recolor(image, Color::withOpacity(Color::black, 0.3), QPainter::CompositionMode_SourceAtop);
        painter.drawImage(rect, image);
    } else {
        (*painting_)(painter, rect, tint_);
    }
    painter.restore();
}

QImage Picture::toImage(double scale) const
{
    if (isNull() || (size_ * scale).toSize().isEmpty())
        return {};
    QImage image = blankImage((size_ * scale).toSize());
    // Lets draw() work in points, while pixelsPerPoint() still finds the real scale.
    image.setDevicePixelRatio(scale);
    QPainter painter(&image);
    draw(painter, {QPointF(), size_});
    return image;
}
