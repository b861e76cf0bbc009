/*
 * Keeps the ads' pictures as files, with a list of when each came and when its ad ends. A download
 * is decoded once as a test and then stored as the bytes that came; load decodes the file again
 * for showing. File work runs on the ads' serial queue, so writers of the list cannot overlap, and
 * results come back to the owner through done.
 */
#include "ads/client/AdPictures.h"

#include "ads/client/AdQueue.h"
#include "core/Clock.h"
#include "core/Http.h"
#include "core/Paths.h"
#include "core/PropertyList.h"
#include "util/DictUtils.h"

#include <QBuffer>
#include <QImageReader>

namespace {

constexpr qint64 kLargestFile = 4 << 20;
constexpr int kLongestSide = 4096;
constexpr qint64 kDay = 86400;
constexpr auto kDayFormat = "yyyy-MM-dd";

QImage decode(QByteArray bytes)
{
    QBuffer buffer(&bytes);
    QImageReader reader(&buffer);
    // A drawing could name files of this machine.
    const bool isPlain = QByteArrayList{"png", "jpeg", "gif", "webp"}.contains(reader.format());
    // The size is asked for before the pixels are read, so a picture known to be too large is
    // turned down before it takes up memory.
    if (!isPlain || std::max(reader.size().width(), reader.size().height()) > kLongestSide)
        return {};
    QImage image = reader.read();
    image.setDevicePixelRatio(2);
    return image;
}

// The list maps each picture's path to the day it came ("d") and its ad's last day ("e"). Only the queue touches it.

QString listPath()
{
    return Paths::documents("imglist.dat");
}

void markImageDownloaded(const KLAd& ad)
{
    QVariantMap list = PropertyList::read(listPath()).toMap();
    // The first day stands: fetching the same path again does not make the picture younger.
    if (list.contains(ad.imagePath()))
        return;
    list[ad.imagePath()] =
        QVariantMap{{"d", Clock::today().toString(kDayFormat)}, {"e", ad.endTime.toString(kDayFormat)}};
    PropertyList::write(listPath(), list);
}

bool isOverdue(const QVariantMap& entry)
{
    const QDateTime came = Clock::parse(entry["d"].toString(), kDayFormat);
    const QDateTime ends = Clock::parse(entry["e"].toString(), kDayFormat);
    // The last day is stored without a time and so reads as its midnight: at 18:00 on that day
    // 64800 seconds have passed, and the ad still runs.
    const bool isRunning = ends.isValid() && ends.secsTo(Clock::now()) < kDay;
    return !came.isValid() || (came.secsTo(Clock::now()) > 7 * kDay && !isRunning);
}

} // namespace

void AdPictures::downloadImageForAd(Owner owner, const KLAd& ad, std::function<void()> done)
{
    const auto finish = [done] {
        if (done)
            done();
    };
    if (ad.imageUrl.isEmpty() || ad.imageDownloaded())
        return MainQueue::post(owner, finish);
    Http::send(owner, {.url = ad.imageUrl, .cookies = false, .maxBytes = kLargestFile},
               [=](const Http::Response& response) {
                   // A failed answer becomes empty bytes, which do not decode: nothing is written,
                   // but finish still runs.
                   const auto keep = [ad, bytes = response.ok() ? response.body : QByteArray()] {
                       if (!decode(bytes).isNull() && Files::write(ad.imagePath(), bytes))
                           markImageDownloaded(ad);
                   };
                   adQueue().run(owner, keep, finish);
               });
}

void AdPictures::load(Owner owner, const KLAd& ad, std::function<void(const QImage&)> done)
{
    const auto read = [path = ad.imagePath()] {
        const QImage image = decode(Files::read(path).value_or(QByteArray()));
        if (image.isNull())
            QFile::remove(path);
        return image;
    };
    adQueue().run(owner, read, std::move(done));
}

void AdPictures::clearOverdueDownloadedImage()
{
    adQueue().post([] {
        const QVariantMap list = PropertyList::read(listPath()).toMap();
        QVariantMap kept;
        for (const auto& [listed, entry] : list.asKeyValueRange()) {
            // Whatever the list says, nothing outside the folder is deleted.
            QFile picture(DictUtils::getImagePath() + '/' + QFileInfo(listed).fileName());
            if (entry.typeId() == QMetaType::QVariantMap && isOverdue(entry.toMap()))
                picture.remove();
            // An entry lasts as long as its file: one that could not be deleted is tried again
            // next time.
            if (picture.exists())
                kept.insert(listed, entry);
        }
        if (kept.size() != list.size())
            PropertyList::write(listPath(), kept);
    });
}
