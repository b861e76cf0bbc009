#pragma once

#include "media/Camera.h"
#include "ui/view/View.h"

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
    void draw(QPainter& painter) override;

private:
    View* wordbox_;
    QImage preview_;
};
