/*
 * Holds the pictures of a page turn and the pose in which they are drawn. Whatever moves the page
 * goes through show(), which stores a pose and asks for a repaint; updatePaintNode() then draws
 * from it. A settle is a ticker that feeds show() step by step until stopAnimation() resets the
 * state, tells the delegate and hides the view. A turn begun inside that callback marks the view
 * as in use again and so keeps it visible.
 */
#include "grid/turn/EAGLView.h"

#include "grid/turn/CurlSettle.h"
#include "grid/turn/FlatSettle.h"
#include "grid/turn/TurnNode.h"
#include "ui/view/Picture.h"

#include <QDir>
#include <QPainter>
#include <QPointer>
#include <QQuickWindow>

namespace {

constexpr double kSlideShade = 0.2;

QImage passedPage(const QString& path, FlipDirection direction)
{
    // A file that cannot be read falls back to the packaged picture, just as an empty path does.
    if (const QImage own = pictureAt(path); !own.isNull())
        return own;
    const bool sideways = direction == FlipDirection::L2R || direction == FlipDirection::R2L;
    return pictureAt(sideways ? "turnpage_h" : "turnpage_v");
}

QPointF wayOut(FlipDirection direction, QSizeF page)
{
    switch (direction) {
    case FlipDirection::L2R: return {page.width(), 0};
    case FlipDirection::U2D: return {0, page.height()};
    case FlipDirection::D2U: return {0, -page.height()};
    default: return {-page.width(), 0};
    }
}

} // namespace

QImage pictureAt(const QString& path)
{
    if (path.isEmpty())
        return {};
    return QDir::isAbsolutePath(path) ? QImage(path) : Picture::named(path).toImage(1);
}

QImage opaquePicture(const QImage& picture, QColor ground)
{
    if (!picture.isNull() && !picture.hasAlphaChannel())
        return picture;
    // At least 1 by 1, so that a null picture still gives something to draw, and paperColor() a
    // pixel to read.
    QImage opaque(picture.size().expandedTo({1, 1}), QImage::Format_RGB32);
    opaque.fill(ground.rgb());
    // A temporary, so that painting has ended before the image is touched again.
    QPainter(&opaque).drawImage(opaque.rect(), picture);
    opaque.setDevicePixelRatio(picture.devicePixelRatio());
    return opaque;
}

// Relies on the order of declaration: clearColorRGB and top_ are set before they are read here.
EAGLView::EAGLView() : top_(opaquePicture({}, clearColorRGB)), bottom_(top_), middle_(top_)
{
    setFlag(ItemHasContents);
    setClipsToBounds(true);
}

EAGLView::~EAGLView()
{
    stopAnimation();
}

// ---- Pictures

void EAGLView::reloadTopTextureWithImage(const QImage& image)
{
    top_ = opaquePicture(image, clearColorRGB);
    update();
}

void EAGLView::reloadBottomTextureWithImage(const QImage& image)
{
    bottom_ = opaquePicture(image, clearColorRGB);
    update();
}

void EAGLView::switchTopBottom()
{
    std::swap(top_, bottom_);
    update();
}

QColor EAGLView::paperColor() const
{
    // The middle one of three, in case a mark or a picture reaches the edge.
    std::array samples{top_.pixelColor(0, top_.height() / 2),
                       top_.pixelColor(top_.width() * 49 / 50, top_.height() / 2),
                       top_.pixelColor(top_.width() / 2, top_.height() / 100)};
    // On a picture of 1000 by 800 the samples lie at (0, 400), (980, 400) and (500, 8). Sorted by
    // lightness, a single odd one comes first or last and is passed over.
    std::ranges::sort(samples, {}, &QColor::lightness);
    return samples[1];
}

// ---- Following

void EAGLView::redraw()
{
    show(FlatPose());
}

void EAGLView::flipBookWithFinger(FlipOrientation corner, QPointF finger, bool columnStyle)
{
    show(CurlPose{corner, finger, columnStyle});
}

void EAGLView::flipToRota(FlipOrientation orientation, float rota)
{
    show(FlatPose{orientation, rota});
}

void EAGLView::show(const Pose& pose)
{
    pose_ = pose;
    inUse_ = true;
    update();
}

double EAGLView::progress() const
{
    const auto* curl = std::get_if<CurlPose>(&pose_);
    return curl ? curl->progress(size()) : std::get<FlatPose>(pose_).progress();
}

FlipDirection EAGLView::direction() const
{
    return std::visit([](const auto& pose) { return directionOf(pose.orientation); }, pose_);
}

// ---- Settling

void EAGLView::finishFlip()
{
    settle(false);
}

void EAGLView::cancelFlip()
{
    settle(true);
}

void EAGLView::cancelFlipAfterTo(float rota)
{
    // A curl has no angle to rise to.
    if (std::holds_alternative<CurlPose>(pose_))
        return cancelFlip();
    startAnimation(FlatSettle::cancellingAfter(flatPose(), rota), true);
}

void EAGLView::settle(bool cancel)
{
    if (const auto* curl = std::get_if<CurlPose>(&pose_))
        startAnimation(CurlSettle(*curl, size(), cancel, isBeizerTans), cancel);
    else
        startAnimation(cancel ? FlatSettle::cancelling(flatPose()) : FlatSettle::finishing(flatPose()), cancel);
}

// The angle may have been set to anything. A settle starts within 0 to 180 and takes the page
// count along, which flipToRota() leaves at 1.
FlatPose EAGLView::flatPose()
{
    FlatPose pose = std::get<FlatPose>(pose_);
    pose.rota = std::clamp(pose.rota, 0.0f, 180.0f);
    pose.pagePass = pagePass_;
    return pose;
}

template <class Settle>
void EAGLView::startAnimation(Settle settle, bool cancel)
{
    // A settle that already runs goes on, and the new one is dropped.
    if (isAnimating())
        return;
    cancels_ = cancel;
    if (pagePass_ > 1 && std::holds_alternative<FlatPose>(pose_))
        middle_ = opaquePicture(passedPage(midTextruePath, direction()), clearColorRGB);
    // Shared, so that copies of the callback advance one and the same settle.
    const auto step = [this, settle = std::make_shared<Settle>(std::move(settle))] {
        show(settle->step());
        if (settle->isOver())
            stopAnimation();
    };
    ticker_.start(step);
}

// The order matters. The ticker stops first, so that the delegate finds the view idle and may
// start the next turn. inUse_ is cleared before the call, so that finding it set afterwards means
// something was drawn meanwhile. The callback may also destroy the view, hence the guarded
// pointer.
void EAGLView::stopAnimation()
{
    if (!isAnimating())
        return;
    ticker_.stop();
    middle_ = opaquePicture({}, clearColorRGB);
    pagePass_ = 1;
    inUse_ = false;
    const QPointer alive(this);
    if (eaglDelegate && cancels_)
        eaglDelegate->EAGLViewDidFlipCancel(*this, direction());
    else if (eaglDelegate)
        eaglDelegate->EAGLViewDidFlipFinish(*this, direction());
    if (alive && !inUse_)
        setHidden(true);
}

// ---- Drawing

QSGNode* EAGLView::updatePaintNode(QSGNode* old, UpdatePaintNodeData*)
{
    // An empty view has nothing to show. Qt leaves it to the item to delete the old node when it
    // returns null.
    if (size().isEmpty()) {
        delete old;
        return nullptr;
    }
    auto* node = old ? static_cast<TurnNode*>(old) : new TurnNode(*window());
    const TurnNode::Pictures pictures{bottom_, top_, middle_};
    const auto* curl = std::get_if<CurlPose>(&pose_);
    if (node->drawsMeshes()) {
        node->showFrame(curl ? curlFrame(*curl, size(), paperColor(), needShadow)
                             : flatFrame(std::get<FlatPose>(pose_), size(), needShadow),
                        pictures, bounds(), clearColorRGB);
    } else {
        // A corner travels twice the page's width; this keeps the sliding page under the finger at first.
        const double left = std::pow(1 - progress(), curl ? 2 : 1);
        // At a curl's progress of 0.1 the finger has gone 0.2 of the width, and the page has slid
        // 1 - 0.9 * 0.9 = 0.19 of it. The shade fades as the page leaves.
        node->showSlide(wayOut(direction(), size()) * (1 - left), needShadow ? kSlideShade * left : 0, pictures,
                        bounds());
    }
    return node;
}
