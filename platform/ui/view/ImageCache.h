#pragma once

#include "core/SerialQueue.h"

#include <QCache>
#include <QImage>

/// Pictures from the web, kept in memory and in Library/Caches/ImageCache. Used on the main thread; files are read
/// and decoded elsewhere. An address such as "packaged:home/sea.png" names a picture that the app brings along.
class ImageCache {
public:
    /// The picture is null when there is none to be had.
    using Done = std::function<void(const QImage&)>;

    static ImageCache& shared();

    /// Answers later, always. A picture larger than needed to cover `pixels` is scaled down to that.
    void load(Owner owner, const QString& url, QSize pixels, Done done);
    /// What `load` would answer, if it is in memory.
    QImage inMemory(const QString& url, QSize pixels) const;
    /// Where the picture's file is kept, whether or not it is there.
    static QString pathFor(const QString& url);

    /// Forgets every picture.
    void clear(Owner owner = Owner::app(), std::function<void()> done = {});
    void diskSize(Owner owner, std::function<void(qint64 bytes)> done);

private:
    struct Waiter {
        Owner owner;
        Done done;
    };

    ImageCache();
    void download(const QString& url, QSize pixels);
    void finish(const QString& url, QSize pixels, const QImage& image);
    bool isWanted(const QString& key);

    QCache<QString, QImage> memory_;
    QHash<QString, std::vector<Waiter>> waiting_;
    SerialQueue disk_{"pictures"};
};
