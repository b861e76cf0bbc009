#include "core/MainQueue.h"
#include "media/private/FrameSource.h"

#include <QImageReader>

#include <cmath>

namespace {

/// A picture file, decoded only when it has changed. Used on the camera's queue alone.
class PictureFile {
public:
    explicit PictureFile(QString path) : path_(std::move(path)) {}

    std::optional<QImage> read()
    {
        const QFileInfo file(path_);
        if (const std::pair version(file.lastModified(), file.size()); version != version_) {
            version_ = version;
            QImageReader reader(path_);
            reader.setAutoTransform(true);
            picture_ = reader.read();
        }
        return picture_.isNull() ? std::nullopt : std::optional(picture_);
    }

private:
    const QString path_;
    std::pair<QDateTime, qint64> version_;
    QImage picture_;
};

/// Half of the picture, which wanders along the lines and, much more slowly, down the page and up again.
QImage drifted(const QImage& picture, double seconds)
{
    const QSize part = (picture.size() / 2).expandedTo({1, 1});
    const auto sway = [seconds](int room, double period) {
        return qRound(room * (1 + std::sin(2 * M_PI * seconds / period)) / 2);
    };
    return picture.copy(
        {{sway(picture.width() - part.width(), 40), sway(picture.height() - part.height(), 230)}, part});
}

class PictureSource : public FrameSource {
public:
    PictureSource(const QString& path, Hold hold, Listener listener)
    {
        timer_.repeat(kFrameInterval, [this, hold, listener, file = std::make_shared<PictureFile>(path)] {
            time_ += kFrameInterval;
            listener.onFrame([hold, file, seconds = time_.count()] {
                const std::optional<QImage> picture = file->read();
                return picture && hold == Hold::Drifting ? drifted(*picture, seconds) : picture;
            });
        });
    }

private:
    std::chrono::duration<double> time_{0};
    Timer timer_;
};

} // namespace

std::unique_ptr<FrameSource> FrameSource::picture(const QString& path, Hold hold, Listener listener)
{
    return std::make_unique<PictureSource>(path, hold, std::move(listener));
}
