/*
 * Encodes pictures as JPEG on sharing's worker queue, trying lower settings until the bytes fit.
 * compress and shrink differ only in whether the size falls along with the quality.
 */
#include "share/base/SharePicture.h"

#include <QBuffer>
#include <QPainter>

namespace {

constexpr qsizetype kLargestUpload = 700'000;

/// JPEG would show what is transparent as black.
QImage onWhite(const QImage& picture)
{
    if (!picture.hasAlphaChannel())
        return picture;
    QImage opaque(picture.size(), QImage::Format_RGB32);
    opaque.fill(Qt::white);
    QPainter(&opaque).drawImage(opaque.rect(), picture);
    return opaque;
}

void fit(Owner owner, const QImage& picture, qsizetype mostBytes, bool scales, SharePicture::Done done)
{
    const auto encode = [=] {
        const QImage opaque = onWhite(picture);
        QByteArray jpeg;
        // Each try starts from the full picture, so losses do not add up. With a limit of 700,000
        // bytes, 900,000 at 0.9 and 650,000 at 0.8, it stops at 0.8. The loop also ends when the
        // owner is gone and nobody wants the result.
        for (int tenths = 9; tenths > 0 && owner.alive(); --tenths) {
            jpeg = SharePicture::resizeWithImage(opaque, scales ? tenths / 10.0 : 1, tenths / 10.0);
            if (jpeg.size() <= mostBytes)
                break;
        }
        return jpeg;
    };
    SharePicture::queue().run(owner, encode, std::move(done));
}

} // namespace

void SharePicture::compress(Owner owner, const QImage& picture, Done done)
{
    fit(owner, picture, kLargestUpload, false, std::move(done));
}

void SharePicture::shrink(Owner owner, const QImage& picture, qsizetype mostBytes, Done done)
{
    fit(owner, picture, mostBytes, true, std::move(done));
}

QByteArray SharePicture::resizeWithImage(const QImage& picture, double scale, double compression)
{
    if (picture.isNull())
        return {};
    // At least one pixel each way: 3 x 1000 at 0.1 rounds to 0 x 100, which would leave nothing to
    // encode.
    const QSize size = (picture.size() * scale).expandedTo({1, 1});
    QByteArray jpeg;
    QBuffer buffer(&jpeg);
    onWhite(picture)
        .scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation)
        .save(&buffer, "JPEG", qRound(compression * 100));
    return jpeg;
}

SerialQueue& SharePicture::queue()
{
    static auto* const shared = new SerialQueue("sharing");
    return *shared;
}
