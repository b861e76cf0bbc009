#pragma once

#include "media/Camera.h"
#include "ui/view/View.h"

class ImageMosaic;

/// The live picture, dimmed but for the word box.
class Viewfinder : public View {
public:
    Viewfinder();

    /// The size in pixels that the camera's previews should have.
    QSize previewSize() const;
    void show(const Camera::Frame& frame);
    void clear();
    /// The part of the frame's picture that lies under the word box.
    QRect wordBoxIn(const Camera::Frame& frame) const;

protected:
    void layoutSubviews() override;

private:
    ImageMosaic* preview_;
    View* wordbox_;
    /// Above, below, left and right of the word box.
    std::array<View*, 4> shades_;
};
