#pragma once

#include "core/MainQueue.h"
#include "ui/view/Picture.h"
#include "ui/view/View.h"

/// Shows a picture, cut to the view's rounded corners.
class ImageView : public View {
public:
    enum class Mode { Center, Stretch, AspectFit, AspectFill };

    /// Starts with the picture's size.
    explicit ImageView(const Picture& picture = {}, Mode mode = Mode::Center);

    const Picture& picture() const { return picture_; }
    void setPicture(const Picture& picture);
    /// Fades from what was shown.
    void crossFadeTo(const Picture& picture, std::chrono::milliseconds duration = std::chrono::milliseconds(300));
    void setMode(Mode mode);

    /// Shows the frames in turn, all of them within `period`, until a picture is set or `stopAnimating` is called.
    void startAnimating(const QList<Picture>& frames, std::chrono::milliseconds period);
    void stopAnimating();

    QSizeF sizeThatFits(QSizeF) const override { return picture_.size(); }

protected:
    void draw(QPainter& painter) override;

private:
    void drawPicture(QPainter& painter, const Picture& picture) const;

    Picture picture_;
    Picture former_;
    double fade_ = 1;
    Mode mode_;
    Timer frameTimer_;
    Lifetime fading_;
};
