#pragma once

#include "core/Lifetime.h"

#include <QImage>

class FrameSource;

/// The machine's default camera, delivering at most 24 pictures a second. Main thread only.
///
/// A picture file can take its place. KEMLIN_CAMERA names one that is held still, and is read again when it changes.
/// KEMLIN_SPARE_CAMERA names one that drifts slowly by, and counts only where there is no camera.
class Camera {
public:
    struct Frame {
        /// Upright, with all the pixels that the camera gave.
        QImage picture;
        /// The part of `picture` that fills the preview.
        QRectF shown;
        /// That part at the preview's size, so that showing it costs the main thread no scaling.
        QImage preview;
    };

    static bool isPresent();

    Camera();
    ~Camera();

    /// A frame that comes while the former is still on its way is dropped.
    std::function<void(const Frame&)> onFrame;
    /// The camera is busy, forbidden or pulled out, and has stopped. Never inside `start`.
    std::function<void()> onFailed;

    /// `previewSize` is in pixels. Does nothing while it runs.
    void start(QSize previewSize);
    /// Gives the device free. No frame follows.
    void stop();
    bool isRunning() const { return source_ != nullptr; }

private:
    void take(std::function<std::optional<QImage>()> develop, QSize previewSize);
    void fail();

    std::unique_ptr<FrameSource> source_;
    std::chrono::steady_clock::time_point nextFrame_;
    bool developing_ = false;
    Lifetime session_;
};
