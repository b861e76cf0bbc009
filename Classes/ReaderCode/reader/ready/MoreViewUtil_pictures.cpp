/*
 * Takes pictures of views and reworks images for display. The snapshot functions build on the
 * first imageFromView and answer through a callback; the others return their result directly.
 */
#include "readerready/MoreViewUtil.h"

#include "readerchrome/util/ViewUtil.h"

#include <QBuffer>

namespace ViewUtil {

void imageFromView(Owner owner, View* view, TakePicture take)
{
    // Without a view the callback still comes, through the main queue, with a null image.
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
        // The rectangle is in points, the image in pixels: at scale 2, {10, 20, 100, 50} cuts out
        // {20, 40, 200, 100}. The part is then marked as scale 1, so its size counts pixels.
        const double scale = image.devicePixelRatio();
        QImage part = image.copy(QRectF(rect.topLeft() * scale, rect.size() * scale).toRect());
        part.setDevicePixelRatio(1);
        take(part);
    });
}

QImage CovertToPng(const QImage& image, const QString& localPath)
{
    QFile file(localPath);
    // The file's first two bytes only decide whether to convert; what gets encoded is the image
    // passed in. If the file can't be opened or the encoding fails, that image comes back as it
    // was.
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
    // The image covers the size and is not cropped: 400 x 200 for a size of 100 x 100 becomes 200
    // x 100 points, which is 400 x 200 pixels at scale 2.
    const QSizeF covering = QSizeF(image.size()).scaled(size, Qt::KeepAspectRatioByExpanding);
    QImage scaled =
        image.scaled((covering * Metric::scale()).toSize(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    scaled.setDevicePixelRatio(Metric::scale());
    return opaque ? scaled.convertToFormat(QImage::Format_RGB32) : scaled;
}

} // namespace ViewUtil
