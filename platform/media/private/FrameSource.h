#pragma once

#include <QImage>

#include <chrono>
#include <functional>
#include <memory>

/// Where a camera's pictures come from. It delivers from its creation until it is destroyed, on the main thread.
class FrameSource {
public:
    /// Makes the picture, on the camera's queue, and only if the frame is not dropped. Nothing when the source has
    /// gone; a null image for a frame that is of no use.
    using Develop = std::function<std::optional<QImage>()>;
    struct Listener {
        std::function<void(Develop)> onFrame;
        std::function<void()> onFailed;
    };
    enum class Hold { Still, Drifting };

    static constexpr std::chrono::milliseconds kFrameInterval{1000 / 24};

    virtual ~FrameSource() = default;

    static bool hasDevice();
    static std::unique_ptr<FrameSource> device(Listener listener);
    static std::unique_ptr<FrameSource> picture(const QString& path, Hold hold, Listener listener);
};
