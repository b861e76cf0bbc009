#include "camera/Viewfinder.h"

#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"

namespace {

constexpr QPointF kWordBoxCentre{Metric::screenWidth / 2, 114};
constexpr QColor kNoPicture{64, 64, 63};

} // namespace

Viewfinder::Viewfinder() : wordbox_(add<ImageView>(Picture::named("wordbox")))
{
    setDrawsContent(true);
    wordbox_->setAccessibleName("取景框");
    wordbox_->setCenter(kWordBoxCentre);

    auto* hint = add<Label>("将取景框中央对准单词", Type::value, Color::white);
    hint->setAlignment(Qt::AlignHCenter);
    hint->setBackgroundColor(Color::dark);
    hint->sizeToFit();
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
    preview_ = frame.preview;
    setNeedsDisplay();
}

void Viewfinder::clear()
{
    show({});
}

QRect Viewfinder::wordBoxIn(const Camera::Frame& frame) const
{
    const double pixelsPerPoint = frame.shown.height() / height();
    const QRectF box = wordbox_->frame();
    return QRectF(frame.shown.topLeft() + box.topLeft() * pixelsPerPoint, box.size() * pixelsPerPoint).toRect();
}

void Viewfinder::draw(QPainter& painter)
{
    if (preview_.isNull())
        return painter.fillRect(bounds(), kNoPicture);
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform, false);
    painter.drawImage(bounds(), preview_);
    // What is looked at is mostly white paper, on which white marks and words would be lost.
    const QRectF box = wordbox_->frame();
    for (const QRectF& beside :
         {QRectF(0, 0, width(), box.top()), QRectF(0, box.bottom(), width(), height()),
          QRectF(0, box.top(), box.left(), box.height()), QRectF(box.right(), box.top(), width(), box.height())})
        painter.fillRect(beside, Color::withOpacity(Color::black, 0.5));
}
