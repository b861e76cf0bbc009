#include "media/Camera.h"

#include "core/SerialQueue.h"
#include "media/private/FrameSource.h"

namespace {

constexpr auto kPictureVariable = "KEMLIN_CAMERA";
constexpr auto kSpareVariable = "KEMLIN_SPARE_CAMERA";

SerialQueue& cameraQueue()
{
    static auto* const queue = new SerialQueue("cameraQueue");
    return *queue;
}

std::unique_ptr<FrameSource> openSource(FrameSource::Listener listener)
{
    if (const QString path = qEnvironmentVariable(kPictureVariable); !path.isEmpty())
        return FrameSource::picture(path, FrameSource::Hold::Still, std::move(listener));
    if (const QString path = qEnvironmentVariable(kSpareVariable); !path.isEmpty() && !FrameSource::hasDevice())
        return FrameSource::picture(path, FrameSource::Hold::Drifting, std::move(listener));
    return FrameSource::device(std::move(listener));
}

Camera::Frame frameOf(const QImage& picture, QSize previewSize)
{
    if (picture.isNull())
        return {};
    const QSize part = previewSize.scaled(picture.size(), Qt::KeepAspectRatio).expandedTo({1, 1});
    const QRect shown({(picture.width() - part.width()) / 2, (picture.height() - part.height()) / 2}, part);
    const QImage opaque = picture.copy(shown).convertToFormat(QImage::Format_RGB32);
    return {picture, shown, opaque.scaled(previewSize, Qt::IgnoreAspectRatio, Qt::SmoothTransformation)};
}

} // namespace

bool Camera::isPresent()
{
    return !qEnvironmentVariableIsEmpty(kPictureVariable) || !qEnvironmentVariableIsEmpty(kSpareVariable) ||
           FrameSource::hasDevice();
}

Camera::Camera() = default;

Camera::~Camera() = default;

void Camera::start(QSize previewSize)
{
    if (isRunning())
        return;
    source_ = openSource({
        .onFrame = [this, previewSize](FrameSource::Develop develop) { take(std::move(develop), previewSize); },
        .onFailed = [this] { MainQueue::post(session_, [this] { fail(); }); },
    });
}

void Camera::stop()
{
    source_.reset();
    session_.renewLifetime();
    developing_ = false;
}

void Camera::take(FrameSource::Develop develop, QSize previewSize)
{
    // Half an interval of slack: a strict one would drop every second frame of a camera that is only a little faster.
    const auto now = std::chrono::steady_clock::now();
    if (developing_ || now < nextFrame_ - FrameSource::kFrameInterval / 2)
        return;
    nextFrame_ = std::max(nextFrame_, now - FrameSource::kFrameInterval / 2) + FrameSource::kFrameInterval;
    developing_ = true;
    cameraQueue().run(
        session_,
        [develop = std::move(develop), previewSize] {
            const std::optional<QImage> picture = develop();
            return picture ? std::optional(frameOf(*picture, previewSize)) : std::nullopt;
        },
        [this](const std::optional<Frame>& frame) {
            developing_ = false;
            if (!frame)
                fail();
            else if (!frame->picture.isNull() && onFrame)
                onFrame(*frame);
        });
}

void Camera::fail()
{
    stop();
    if (onFailed)
        onFailed();
}
