#include "core/MainQueue.h"
#include "media/private/FrameSource.h"
#include "media/private/GoneCameras.h"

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

/// The cameras that are plugged in.
class Cameras {
public:
    static Cameras& shared()
    {
        static auto* const cameras = new Cameras;
        return *cameras;
    }

    QList<QCameraDevice> present() const
    {
        QList<QCameraDevice> devices = QMediaDevices::videoInputs();
        devices.removeIf([this](const QCameraDevice& device) { return gone_.contains(device.id()); });
        return devices;
    }

    QMediaDevices changes;

private:
    Cameras()
    {
        // First: while Qt makes its list it reports each camera, and cannot be asked then.
        update();
        QObject::connect(&changes, &QMediaDevices::videoInputsChanged, &changes, [this] { update(); });
    }

    void update()
    {
        QMap<QByteArray, QString> listed;
        for (const QCameraDevice& device : QMediaDevices::videoInputs())
            listed[device.id()] = device.description();
        gone_.update(listed);
    }

    GoneCameras gone_;
};

class DeviceSource : public FrameSource {
public:
    explicit DeviceSource(Listener listener) : listener_(std::move(listener))
    {
        const QList<QCameraDevice> present = Cameras::shared().present();
        if (present.isEmpty()) {
            listener_.onFailed();
            return;
        }
        const QCameraDevice& device = present.first();
        camera_.setCameraDevice(device);
        camera_.setCameraFormat(bestFormat(device));
        session_.setCamera(&camera_);
        session_.setVideoSink(&sink_);

        QObject::connect(&camera_, &QCamera::errorOccurred, &context_, listener_.onFailed);
        QObject::connect(&Cameras::shared().changes, &QMediaDevices::videoInputsChanged, &context_, [this, device] {
            if (!Cameras::shared().present().contains(device))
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
    return !Cameras::shared().present().isEmpty();
}

std::unique_ptr<FrameSource> FrameSource::device(Listener listener)
{
    return std::make_unique<DeviceSource>(std::move(listener));
}
