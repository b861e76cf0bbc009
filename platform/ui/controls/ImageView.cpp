/*
 * Draws one picture placed by the mode, or two during a cross-fade: the former at full strength
 * and the new one over it at the opacity `fade_`. `setPicture` is the common reset, which stops
 * the frame timer and ends a fade under way; cross-fades and frame animations both call it before
 * they start.
 */
#include "ui/controls/ImageView.h"

#include "ui/view/Animation.h"

#include <QPainter>

ImageView::ImageView(const Picture& picture, Mode mode) : picture_(picture), mode_(mode)
{
    setDrawsContent(true);
    setAccessibleRole(QAccessible::Graphic);
    resize(picture.size());
}

void ImageView::setPicture(const Picture& picture)
{
    stopAnimating();
    fading_.renewLifetime();
    picture_ = picture;
    former_ = {};
    fade_ = 1;
    setNeedsDisplay();
}

void ImageView::crossFadeTo(const Picture& picture, std::chrono::milliseconds duration)
{
    // Copied first, because `setPicture` replaces `picture_` and empties `former_`.
    const Picture former = picture_;
    setPicture(picture);
    former_ = former;
    fade_ = 0;
    Animation::tween(
        fading_, {duration, QEasingCurve::Linear},
        [this](double progress) {
            fade_ = progress;
            setNeedsDisplay();
        },
        [this] { former_ = {}; });
}

void ImageView::setMode(Mode mode)
{
    mode_ = mode;
    setNeedsDisplay();
}

void ImageView::startAnimating(const QList<Picture>& frames, std::chrono::milliseconds period)
{
    setPicture(frames.value(0));
    if (frames.size() < 2)
        return;
    // The first frame is on show already, so the index goes up before the lookup: with 3 frames
    // the ticks show 1, 2, 0. A period of 900 ms then gives each frame 300 ms.
    frameTimer_.repeat(period / frames.size(), [this, frames, index = std::make_shared<qsizetype>()] {
        picture_ = frames[++*index % frames.size()];
        setNeedsDisplay();
    });
}

void ImageView::stopAnimating()
{
    frameTimer_.stop();
}

void ImageView::draw(QPainter& painter)
{
    if (fade_ < 1)
        drawPicture(painter, former_);
    painter.setOpacity(fade_);
    drawPicture(painter, picture_);

    if (backdrop().radius > 0) {
        // Erasing the corners gives a smooth edge, which clipping would not.
        QPainterPath corners = backdrop().outline(bounds());
        // With the outline inside this slightly larger rectangle, only the area between the two is
        // filled, which is the corners.
        corners.addRect(bounds().adjusted(-1, -1, 1, 1));
        painter.setOpacity(1);
        painter.setCompositionMode(QPainter::CompositionMode_DestinationOut);
        painter.fillPath(corners, Color::black);
    }
}

void ImageView::drawPicture(QPainter& painter, const Picture& picture) const
{
    // In a view of 100 × 100, a picture of 200 × 100 becomes 100 × 50 with AspectFit. With
    // AspectFill it stays 200 × 100, and the margin of -50 centres it with both ends outside the
    // view.
    QSizeF shown = picture.size();
    if (mode_ == Mode::Stretch)
        shown = size();
    else if (mode_ != Mode::Center)
        shown.scale(size(), mode_ == Mode::AspectFit ? Qt::KeepAspectRatio : Qt::KeepAspectRatioByExpanding);
    const QSizeF margin = (size() - shown) / 2;
    picture.draw(painter, {QPointF(Metric::snapped(margin.width()), Metric::snapped(margin.height())), shown});
}
