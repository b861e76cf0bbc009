/*
 * Takes pictures of views and reshapes images for the screens. The image of a view is handed to a
 * callback, and the overloads build on one basic snapshot by bringing it to scale 1, cutting out a
 * part or adding a caption strip. A null image passes through these steps as null, so a callback
 * must be ready for one.
 */
#include "readerchrome/util/ViewUtil.h"

#include "ui/view/TextBlock.h"

#include <QBuffer>
#include <QPainter>

namespace {

constexpr int kCaptionStrip = 51;

QImage atScaleOne(const QImage& image)
{
    QImage scaled = image.isNull() ? image
                                   : image.scaled(image.deviceIndependentSize().toSize(), Qt::IgnoreAspectRatio,
                                                  Qt::SmoothTransformation);
    scaled.setDevicePixelRatio(1);
    return scaled;
}

} // namespace

namespace ViewUtil {

void imageFromView(Owner owner, View* view, TakePicture take)
{
    // A missing view is answered too, with a null image posted to the main queue rather than
    // handed over inside this call.
    if (view)
        view->snapshot(owner, std::move(take));
    else
        MainQueue::post(owner, [take = std::move(take)] { take({}); });
}

void noScaleImageFromView(Owner owner, View* view, TakePicture take)
{
    imageFromView(owner, view, [take = std::move(take)](const QImage& image) { take(atScaleOne(image)); });
}

void imageFromView(Owner owner, View* view, const QRectF& rect, TakePicture take)
{
    imageFromView(owner, view, [rect, take = std::move(take)](const QImage& image) {
        // The rectangle is in points and the image in pixels: at ratio 2, a part of 10 by 20 from
        // (5, 5) is 20 by 40 pixels from (10, 10). They are kept unscaled, and ratio 1 makes each
        // count as a point.
        const double scale = image.devicePixelRatio();
        QImage part = image.copy(QRectF(rect.topLeft() * scale, rect.size() * scale).toRect());
        part.setDevicePixelRatio(1);
        take(part);
    });
}

void snapImageFromView(Owner owner, View* view, const Picture& logo, QColor logoTitleColor, QColor backgroundColor,
                       bool needMark, TakePicture take)
{
    imageFromView(owner, view, [=, take = std::move(take)](const QImage& image) {
        take(imageWithCaptionStrip(image, logo, logoTitleColor, backgroundColor, needMark));
    });
}

QImage imageWithCaptionStrip(const QImage& page, const Picture& logo, QColor logoTitleColor, QColor backgroundColor,
                             bool needMark)
{
    if (page.isNull())
        return {};
    const QImage top = atScaleOne(page);
    QImage canvas(top.size() + QSize(0, backgroundColor.isValid() ? kCaptionStrip : 0), QImage::Format_RGB32);
    canvas.fill(backgroundColor.isValid() ? backgroundColor : Color::black);
    QPainter painter(&canvas);
    painter.drawImage(0, 0, top);
    if (needMark) {
        // Both are placed from the lower edge: a page 667 high becomes 718 with the strip, so the
        // logo stands at 681. Without a strip they lie over the foot of the page.
        logo.draw(painter, {QPointF(13, canvas.height() - 37), logo.size()});
        TextBlock("更多好书，尽在书城", Type::detail)
            .draw(painter, QRectF(94, canvas.height() - 38, 150, Type::detail.lineHeight), logoTitleColor);
    }
    return canvas;
}

QImage CovertToPng(const QImage& image, const QString& localPath)
{
    QFile file(localPath);
    if (!file.open(QIODevice::ReadOnly) || file.read(2) != "GI")
        return image;
    QBuffer png;
    return image.save(&png, "PNG") ? QImage::fromData(png.data(), "PNG") : image;
}

QString compatibleImageName(const QString& name)
{
    return screenHeight() == 568 ? name + "-568h" : name;
}

QImage scaledImage(const QImage& image, QSizeF size, bool opaque)
{
    if (image.isNull() || size.isEmpty())
        return {};
    // Covers `size` and cuts nothing off: 200 by 100 for a size of 50 by 50 gives 100 by 50
    // points, stored as 200 by 100 pixels at scale 2.
    const QSizeF covering = QSizeF(image.size()).scaled(size, Qt::KeepAspectRatioByExpanding);
    QImage scaled =
        image.scaled((covering * Metric::scale()).toSize(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    scaled.setDevicePixelRatio(Metric::scale());
    return opaque ? scaled.convertToFormat(QImage::Format_RGB32) : scaled;
}

} // namespace ViewUtil
