/*
 * Dims the camera's preview around a word box and converts that box into pixels of a camera frame.
 * The box's frame, placed in the constructor, drives both the shades in layoutSubviews and the
 * rectangle from wordBoxIn, so moving it changes both together.
 */
#include "camera/Viewfinder.h"

#include "ui/controls/ImageMosaic.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"

namespace {

constexpr QPointF kWordBoxCentre{Metric::screenWidth / 2, 114};
constexpr QColor kNoPicture{64, 64, 63};

} // namespace

Viewfinder::Viewfinder() : preview_(add<ImageMosaic>())
{
    setBackgroundColor(kNoPicture);
    preview_->fillSuperview();
    // What is looked at is mostly white paper, on which white marks and words would be lost.
    for (View*& shade : shades_) {
        // The loop variable is a reference to the array's element, so this also fills shades_.
        shade = add();
        shade->setBackgroundColor(Color::withOpacity(Color::black, 0.6));
    }
    wordbox_ = add<ImageView>(Picture::named("wordbox"));
    wordbox_->setAccessibleName("取景框");
    wordbox_->setCenter(kWordBoxCentre);

    auto* hint = add<Label>("将取景框中央对准单词", Type::value, Color::white);
    hint->setAlignment(Qt::AlignHCenter);
    hint->setBackgroundColor(Color::dark);
    hint->sizeToFit();
    // Widened only after the fit to the text, by one margin on each side; a radius of half the
    // height, 16, then makes the ends round.
    hint->resize({hint->width() + 2 * Metric::margin, 32});
    hint->setCornerRadius(hint->height() / 2);
    hint->setCenter({kWordBoxCentre.x(), Metric::statusBar + Metric::navigationBar / 2});
}

QSize Viewfinder::previewSize() const
{
    return (size() * Metric::scale()).toSize();
}

void Viewfinder::show(const Camera::Frame& frame)
{
    preview_->setPieces({{frame.preview, frame.preview.rect(), bounds()}});
}

void Viewfinder::clear()
{
    show({});
}

QRect Viewfinder::wordBoxIn(const Camera::Frame& frame) const
{
    // One scale serves both axes, so the shown part must have the view's proportions, and the view
    // a height. With 1200 pixels shown over 600 points, a box at (50, 80) lies (100, 160) pixels
    // from the shown part's corner.
    const double pixelsPerPoint = frame.shown.height() / height();
    const QRectF box = wordbox_->frame();
    return QRectF(frame.shown.topLeft() + box.topLeft() * pixelsPerPoint, box.size() * pixelsPerPoint).toRect();
}

void Viewfinder::layoutSubviews()
{
    // On whole pixels, or the shades would overlap in a darker line.
    const auto snapped = [](QPointF point) { return QPointF(Metric::snapped(point.x()), Metric::snapped(point.y())); };
    const QRectF box(snapped(wordbox_->frame().topLeft()), snapped(wordbox_->frame().bottomRight()));
    shades_[0]->setFrame(0, 0, width(), box.top());
    shades_[1]->setFrame(0, box.bottom(), width(), height() - box.bottom());
    // The side shades are only as high as the box, because the upper and lower ones already cover
    // the corners and a second layer would darken them.
    shades_[2]->setFrame(0, box.top(), box.left(), box.height());
    shades_[3]->setFrame(box.right(), box.top(), width() - box.right(), box.height());
}
