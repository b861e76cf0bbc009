/*
 * Shows an image from memory at once, or else a placeholder until the shared cache has loaded it,
 * and then fades it in. `loading_` ties the answer to the latest address: renewing it drops the
 * one before.
 */
#include "ui/controls/RemoteImageView.h"

#include "ui/view/ImageCache.h"

#include <QPainter>

namespace {

Picture evenGrey()
{
    return {{1, 1}, [](QPainter& painter, const QRectF& rect, QColor) { painter.fillRect(rect, Color::waiting); }};
}

} // namespace

RemoteImageView::RemoteImageView(QSizeF shownAt, Mode mode)
    : ImageView(evenGrey(), mode),
      shownAt_(shownAt.isEmpty() ? QSizeF(Metric::screenWidth, Metric::screenHeight) : shownAt)
{
}

void RemoteImageView::setImageUrl(const QString& url, const Picture& placeholder, std::function<void(bool)> done)
{
    if (!done)
        done = [](bool) {};
    // Only a loaded image ends here, so setting an address again after a failure tries it once
    // more.
    if (loaded_ && url == url_)
        return done(true);
    loading_.renewLifetime();
    url_ = url;

    const QSize pixels = (shownAt_ * Metric::scale()).toSize();
    const QImage known = ImageCache::shared().inMemory(url, pixels);
    loaded_ = !known.isNull();
    setPicture(loaded_ ? Picture(known) : placeholder.isNull() ? evenGrey() : placeholder);
    if (loaded_ || url.isEmpty())
        return done(loaded_);

    ImageCache::shared().load(loading_, url, pixels, [this, done](const QImage& image) {
        loaded_ = !image.isNull();
        // After a failure the placeholder simply stays.
        if (loaded_)
            crossFadeTo(image, std::chrono::milliseconds(150));
        done(loaded_);
    });
}
