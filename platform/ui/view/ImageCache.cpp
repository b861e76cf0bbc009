#include "ui/view/ImageCache.h"

#include "core/Files.h"
#include "core/Http.h"
#include "core/Paths.h"

#include <QBuffer>
#include <QCryptographicHash>
#include <QImageReader>

namespace {

constexpr qint64 kMemoryBytes = 32 << 20;
constexpr qint64 kDiskBytes = 100 << 20;
constexpr qint64 kLargestFile = 16 << 20;

QString folder()
{
    return Paths::caches("ImageCache");
}

std::optional<QString> packagedFile(const QString& url)
{
    const QString scheme = "packaged:";
    return url.startsWith(scheme) ? Files::inside(Paths::resources(), url.sliced(scheme.size())) : std::nullopt;
}

QString keyFor(const QString& url, QSize pixels)
{
    return QStringLiteral("%1x%2 ").arg(pixels.width()).arg(pixels.height()) + url;
}

QImage decode(QByteArray bytes, QSize pixels)
{
    QBuffer buffer(&bytes);
    QImageReader reader(&buffer);
    // Drawings can name other files; only plain pictures are taken from the web.
    static const QByteArrayList formats = {"png", "jpeg", "gif", "webp", "bmp"};
    if (!formats.contains(reader.format()))
        return {};
    reader.setAutoTransform(true);
    QImage image = reader.read();
    if (image.width() > pixels.width() && image.height() > pixels.height())
        image = image.scaled(pixels, Qt::KeepAspectRatioByExpanding, Qt::SmoothTransformation);
    return image.convertToFormat(image.hasAlphaChannel() ? QImage::Format_ARGB32_Premultiplied : QImage::Format_RGB32);
}

/// Counts the file as used, so that those that nobody has looked at for the longest time go first.
QByteArray readAndRenew(const QString& path)
{
    QFile file(path);
    if (!file.open(QFile::ReadOnly))
        return {};
    file.setFileTime(QDateTime::currentDateTime(), QFile::FileModificationTime);
    return file.readAll();
}

void removeOldestBeyondLimit(const QString& path)
{
    qint64 bytes = 0;
    for (const QFileInfo& file : QDir(path).entryInfoList(QDir::Files, QDir::Time)) {
        bytes += file.size();
        if (bytes > kDiskBytes)
            Files::remove(file.filePath());
    }
}

} // namespace

ImageCache& ImageCache::shared()
{
    static ImageCache cache;
    return cache;
}

ImageCache::ImageCache() : memory_(kMemoryBytes)
{
    disk_.post([path = folder()] { removeOldestBeyondLimit(path); });
}

QString ImageCache::pathFor(const QString& url)
{
    return folder() + '/' + QCryptographicHash::hash(url.toUtf8(), QCryptographicHash::Md5).toHex();
}

QImage ImageCache::inMemory(const QString& url, QSize pixels) const
{
    const QImage* image = memory_.object(keyFor(url, pixels));
    return image ? *image : QImage();
}

void ImageCache::load(Owner owner, const QString& url, QSize pixels, Done done)
{
    if (const QImage image = inMemory(url, pixels); !image.isNull())
        return MainQueue::post(owner, [image, done = std::move(done)] { done(image); });

    const QString key = keyFor(url, pixels);
    const bool underWay = waiting_.contains(key);
    waiting_[key].push_back({owner, std::move(done)});
    if (underWay)
        return;
    const auto read = [packaged = packagedFile(url), path = pathFor(url), pixels] {
        return decode(packaged ? Files::read(*packaged).value_or(QByteArray()) : readAndRenew(path), pixels);
    };
    disk_.run(Owner::app(), read, [this, url, pixels, key](const QImage& image) {
        if (image.isNull() && isWanted(key))
            download(url, pixels);
        else
            finish(url, pixels, image);
    });
}

// False for a card that has scrolled by in the meantime.
bool ImageCache::isWanted(const QString& key)
{
    return std::ranges::any_of(waiting_[key], &Owner::alive, &Waiter::owner);
}

void ImageCache::download(const QString& url, QSize pixels)
{
    const Http::Request request{.url = QUrl(url), .cookies = false, .maxBytes = kLargestFile};
    Http::send(Owner::app(), request, [this, url, pixels](const Http::Response& response) {
        if (!response.ok())
            return finish(url, pixels, {});
        const auto keep = [path = pathFor(url), bytes = response.body, pixels] {
            const QImage image = decode(bytes, pixels);
            if (!image.isNull())
                Files::write(path, bytes);
            return image;
        };
        disk_.run(Owner::app(), keep, [this, url, pixels](const QImage& image) { finish(url, pixels, image); });
    });
}

void ImageCache::finish(const QString& url, QSize pixels, const QImage& image)
{
    const QString key = keyFor(url, pixels);
    if (!image.isNull())
        memory_.insert(key, new QImage(image), image.sizeInBytes());
    for (const Waiter& waiter : waiting_.take(key)) {
        if (waiter.owner.alive())
            waiter.done(image);
    }
}

void ImageCache::clear(Owner owner, std::function<void()> done)
{
    memory_.clear();
    disk_.run(
        owner, [path = folder()] { Files::remove(path); },
        [done = std::move(done)] {
            if (done)
                done();
        });
}

void ImageCache::diskSize(Owner owner, std::function<void(qint64)> done)
{
    disk_.run(owner, [path = folder()] { return Files::size(path); }, std::move(done));
}
