#include "core/MainQueue.h"
#include "media/private/FrameSource.h"

#include <QCamera>
#include <QMediaCaptureSession>
#include <QMediaDevices>
#include <QVideoFrame>
#include <QVideoSink>

namespace {

/// A device that another program holds may open without an error and then say nothing.
constexpr std::chrono::seconds kLongestSilence{8};

/// Words are read as well from 720 lines as from more, which are slow to convert. Fewer frames would jerk.
QCameraFormat bestFormat(const QCameraDevice& device)
{
    const auto merit = [](const QCameraFormat& format) {
        const int lines = format.resolution().height();
        return std::tuple(format.maxFrameRate() >= 20, lines <= 720 ? lines : -lines);
    };
    const QList<QCameraFormat> formats = device.videoFormats();
    return formats.isEmpty() ? QCameraFormat() : *std::ranges::max_element(formats, {}, merit);
}

class DeviceSource : public FrameSource {
public:
    explicit DeviceSource(Listener listener) : listener_(std::move(listener))
    {
        const QCameraDevice device = QMediaDevices::defaultVideoInput();
        if (device.isNull()) {
            listener_.onFailed();
            return;
        }
        camera_.setCameraDevice(device);
        camera_.setCameraFormat(bestFormat(device));
        session_.setCamera(&camera_);
        session_.setVideoSink(&sink_);

        QObject::connect(&camera_, &QCamera::errorOccurred, &context_, listener_.onFailed);
        QObject::connect(&devices_, &QMediaDevices::videoInputsChanged, &context_, [this, device] {
            if (!QMediaDevices::videoInputs().contains(device))
                listener_.onFailed();
        });
        QObject::connect(&sink_, &QVideoSink::videoFrameChanged, &context_, [this](const QVideoFrame& frame) {
            if (!frame.isValid())
                return;
            silence_.start(kLongestSilence, listener_.onFailed);
            listener_.onFrame([frame] { return frame.toImage(); });
        });
        silence_.start(kLongestSilence, listener_.onFailed);
        camera_.start();
    }

    ~DeviceSource() override { camera_.stop(); }

private:
    Listener listener_;
    QMediaDevices devices_;
    QCamera camera_;
    QVideoSink sink_;
    QMediaCaptureSession session_;
    Timer silence_;
    /// Last, so that no signal arrives while the others are taken down.
    QObject context_;
};

} // namespace

bool FrameSource::hasDevice()
{
    return !QMediaDevices::videoInputs().isEmpty();
}

std::unique_ptr<FrameSource> FrameSource::device(Listener listener)
{
    return std::make_unique<DeviceSource>(std::move(listener));
}
