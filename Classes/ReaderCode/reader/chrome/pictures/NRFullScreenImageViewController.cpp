/*
 * Decodes a picture file on a serial worker and lays it into a zooming view. A new path first
 * empties the view, then queues the decoding, whose result comes back through the same lambda. The
 * size stored in the file sets the fitted size and the zoom limits, while the pixels actually
 * decoded decide how large the image view is drawn before it is magnified.
 */
#include "readerchrome/pictures/NRFullScreenImageViewController.h"

#include "core/SerialQueue.h"
#include "readerchrome/skin/NRSkinManager.h"
#include "ui/controls/ImageView.h"
#include "ui/lists/ZoomView.h"

#include <QImageReader>

namespace {

constexpr double kLargestZoom = 2.5;
/// A scan of a page may have a hundred megabytes of pixels, of which the window never shows more than these.
constexpr QSize kMostPixels{2048, 2048};

struct Decoded {
    QImage image;
    /// Before it was scaled down.
    QSize size;
};

/// Its own, so that a page never waits for an installation.
SerialQueue& decodingQueue()
{
    static auto* const queue = new SerialQueue("book pictures");
    return *queue;
}

Decoded decode(const QString& path)
{
    QImageReader reader(path);
    reader.setAutoTransform(true);
    reader.setDecideFormatFromContent(true);
    const QSize stored = reader.size();
    // A format that cannot tell its size beforehand gives an empty one and is read in full. So is
    // a picture with both sides within 2048.
    if (stored.isEmpty() || stored.boundedTo(kMostPixels) == stored) {
        const QImage image = reader.read();
        return {image, image.size()};
    }
    // 4000 by 1000 becomes 2048 by 512. A strip of 10000 by 2 would come to a height of 0, which
    // expandedTo raises to 1.
    reader.setScaledSize(stored.scaled(kMostPixels, Qt::KeepAspectRatio).expandedTo({1, 1}));
    // The stored size is the one before the turn. The Rotate90 bit is also set for 270 degrees, so
    // both swap the sides.
    const bool turned = reader.transformation().testFlag(QImageIOHandler::TransformationRotate90);
    return {reader.read(), turned ? stored.transposed() : stored};
}

} // namespace

NRFullScreenImageViewController::Fit NRFullScreenImageViewController::originStyle(QSizeF picture, QSizeF view)
{
    picture = picture.expandedTo({1, 1});
    const QSizeF content = picture.scaled(view.expandedTo({1, 1}), Qt::KeepAspectRatio);
    // A picture 200 wide that is fitted to 400 has an ownSize of 0.5 and zooms from 0.5 to 2.5.
    // One 1600 wide has 4 and zooms from 1 to 10.
    const double ownSize = picture.width() / content.width();
    return {content, std::min(ownSize, 1.0), kLargestZoom * std::max(ownSize, 1.0)};
}

void NRFullScreenImageViewController::viewDidLoad()
{
    CommonViewController::viewDidLoad();
    imageScrollView_ = view()->add<ZoomView>();
    imageScrollView_->fillSuperview();
    // A single tap turns the page, so a second one cannot mean anything else.
    imageScrollView_->setZoomsByDoubleTap(false);
    zoomView_ = imageScrollView_->content()->add();
    zoomView_->onLayout = [this] { layOutPicture(); };
    imageView_ = zoomView_->add<ImageView>(Picture(), ImageView::Mode::Stretch);
    imageView_->setAccessibleName("插图");
}

/// Beyond the picture's own pixels the view is magnified instead of drawn larger, which would only cost memory.
void NRFullScreenImageViewController::layOutPicture()
{
    // 800 pixels at a scale of 2, in a view 300 wide, are sharp up to 400. At a width of 1000 the
    // picture is laid out 400 wide and magnified 2.5 times.
    const double sharpest = std::max(imageView_->picture().size().width() / Metric::scale(), view()->width());
    const double magnified = std::max(1.0, zoomView_->width() / sharpest);
    imageView_->resize(zoomView_->size() / magnified);
    imageView_->setCenter(zoomView_->bounds().center());
    imageView_->setZoom(magnified);
}

void NRFullScreenImageViewController::viewWillDisappear(bool animated)
{
    CommonViewController::viewWillDisappear(animated);
    resetImageIsPortrait();
}

void NRFullScreenImageViewController::setImagePath(const QString& path)
{
    const auto show = [this](const Decoded& decoded) {
        imageView_->setPicture(decoded.image);
        pictureSize_ = decoded.size;
        refreshSkin();
        resetImageIsPortrait();
    };
    view();
    // Drops the result of an earlier path that is still being decoded, which would otherwise
    // replace the newer picture.
    loading_.renewLifetime();
    show({});
    if (!path.isEmpty())
        decodingQueue().run(loading_, [path] { return decode(path); }, show);
}

void NRFullScreenImageViewController::refreshSkin()
{
    const bool isEmpty = imageView_->picture().isNull();
    imageView_->setBackgroundColor(isEmpty ? Color::clear : skinColor("colorKdbkPictureGround"));
}

void NRFullScreenImageViewController::whenAllAreRead(Owner owner, std::function<void()> done)
{
    // The queue is serial, so this empty job ends after the decodings queued before it.
    decodingQueue().run(owner, [] {}, std::move(done));
}

void NRFullScreenImageViewController::resetImageIsPortrait()
{
    const Fit fit = originStyle(pictureSize_, view()->size());
    imageScrollView_->smallestZoom = fit.minimumZoom;
    imageScrollView_->largestZoom = fit.maximumZoom;
    imageScrollView_->setZoomedView(zoomView_, fit.content);
    layOutPicture();
}
