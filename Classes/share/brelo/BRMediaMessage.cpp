/*
 * Checks media messages against Brelo's size limits and turns them into and out of their
 * dictionary form. Validation goes from the message's own texts and thumbnail to the object it
 * carries, and stops at the first failure, which is logged. Encoding and decoding share one list
 * of fields per type, so both directions use the same keys.
 */
#include "share/brelo/BRMediaMessage.h"

#include "share/brelo/BRAPIManager.h"
#include "share/brelo/BRDictionary.h"

#include <QBuffer>
#include <QImageReader>

namespace {

constexpr qsizetype kLongestTitle = 512;
constexpr qsizetype kLongestDescription = 1024;
constexpr qsizetype kLongestExtInfo = 2048;
constexpr qsizetype kLongestUrl = 10'240;
constexpr qsizetype kLargestThumbnail = 65'536;
constexpr qsizetype kLargestData = 10'485'760;
constexpr int kSmallestLoneThumbnail = 200;

// Always false, so that a check can log its reason and fail in one expression.
bool refuse(const QString& reason)
{
    BRAPIManager::sharedManager().log(reason);
    return false;
}

bool fits(const QString& what, qsizetype bytes, qsizetype limit)
{
    return bytes <= limit || refuse(QString("%1 %2 > %3").arg(what).arg(bytes).arg(limit));
}

// Limits count UTF-8 bytes and not characters: 171 Chinese characters of three bytes each make 513
// and are too long for a title.
qsizetype bytesOf(const QString& text)
{
    return text.toUtf8().size();
}

// Fails without logging, because another field of the same object may still do.
bool isUsable(const QString& text, qsizetype limit = kLongestUrl)
{
    return !text.isEmpty() && bytesOf(text) <= limit;
}

/// The last chance of an object: its failure is the one that is reported.
bool checkUrl(const QString& what, const QString& url, const QString& whenMissing)
{
    return url.isEmpty() ? refuse(what + ' ' + whenMissing) : fits(what, bytesOf(url), kLongestUrl);
}

// `field` is a Writer with a const object or a Reader with a mutable one, and its overloads pick
// the conversion by the member's type. A key changed here changes what travels in both directions.
// The empty alternative matches no branch and lists nothing.
template <class Object>
void listFields(Object& object, auto& field)
{
    using Type = std::remove_const_t<Object>;
    if constexpr (std::is_same_v<Type, BRImageObject>) {
        field("imageUrl", object.imageUrl);
        field("imageData", object.imageData);
    } else if constexpr (std::is_same_v<Type, BRMusicObject>) {
        field("musicUrl", object.musicUrl);
        field("musicDataUrl", object.musicDataUrl);
        field("musicLowBandUrl", object.musicLowBandUrl);
        field("musicLowBandDataUrl", object.musicLowBandDataUrl);
    } else if constexpr (std::is_same_v<Type, BRAppExtendObject>) {
        field("url", object.url);
        field("extInfo", object.extInfo);
        field("fileData", object.fileData);
    } else if constexpr (std::is_same_v<Type, BRWebpageObject>) {
        field("webpageUrl", object.webpageUrl);
    } else if constexpr (std::is_same_v<Type, BRVideoObject>) {
        field("videoUrl", object.videoUrl);
        field("videoLowBandUrl", object.videoLowBandUrl);
    } else if constexpr (std::is_same_v<Type, BRMediaMessage>) {
        field("title", object.title);
        field("description", object.description);
        field("thumbData", object.thumbData);
    }
}

} // namespace

// Brelo's log knows these reasons by their exact spelling, slips and all.

bool BRImageObject::isValid() const
{
    if (!imageData && imageUrl.isNull())
        return refuse("image;thumbData & imageData nil");
    return fits("image;imageData", imageData.value_or("").size(), kLargestData) &&
           fits("image;imagUrl", bytesOf(imageUrl), kLongestUrl);
}

bool BRMusicObject::isValid() const
{
    // One usable address is enough. An overlong one is passed over in silence as long as a later
    // one fits, and only the last can cause a log entry.
    return isUsable(musicUrl) || isUsable(musicLowBandUrl) || isUsable(musicDataUrl) ||
           checkUrl("music;musicLowBandDataUrl", musicLowBandDataUrl, "nil!");
}

bool BRAppExtendObject::isValid() const
{
    // Either text is enough by itself, and then the size of `fileData` is not looked at.
    if (isUsable(url) || isUsable(extInfo, kLongestExtInfo))
        return true;
    return fileData ? fits("appExtend;fileData", fileData->size(), kLargestData) : refuse("appExtend;fileData nil!");
}

bool BRWebpageObject::isValid() const
{
    return checkUrl("webpage;webpageUrl", webpageUrl, "nil!");
}

bool BRVideoObject::isValid() const
{
    return isUsable(videoUrl) || checkUrl("videl;videoLowBandUrl", videoLowBandUrl, "nil");
}

bool BRMediaMessage::isValid()
{
    // The labels stand in the order of the alternatives of `BRMediaObject`; a new alternative
    // needs its label at the same index.
    constexpr const char* kLabels[] = {"", "image", "music", "appExtend", "webpage", "video"};
    const QString kind = QString("message;") + kLabels[mediaObject.index()];
    if (!fits(kind + " title", bytesOf(title), kLongestTitle) ||
        !fits(kind + " description", bytesOf(description), kLongestDescription) ||
        !fits(kind + " thumbData", thumbData.value_or("").size(), kLargestThumbnail))
        return false;

    if (thumbImageSize.isEmpty() && thumbData) {
        QBuffer buffer(&*thumbData);
        // Reads only the size, without decoding the picture. Bytes that are no image give -1 by
        // -1, which is raised to 0 by 0.
        thumbImageSize = QImageReader(&buffer).size().expandedTo({0, 0});
    }
    if (const auto* image = std::get_if<BRImageObject>(&mediaObject)) {
        if (!thumbData)
            return refuse("message;image thumbData nil");
        const bool standsAlone = !image->imageData && !image->imageUrl.isNull();
        // Applies only to an image given by address without bytes: a thumbnail of 300 by 150 is
        // refused there, one of 200 by 200 passes.
        if (standsAlone && std::min(thumbImageSize.width(), thumbImageSize.height()) < kSmallestLoneThumbnail)
            return refuse("message;image thumbImage size < 200*200");
    }
    return std::visit(
        [](const auto& object) {
            // The empty alternative has no `isValid`, so a message without a media object passes
            // here.
            if constexpr (requires { object.isValid(); })
                return object.isValid();
            else
                return true;
        },
        mediaObject);
}

QCborMap BRMediaMessage::encodeToNSDict() const
{
    BRDictionary::Writer message;
    listFields(*this, message);
    // Without an object the key is left out altogether. Otherwise the type number goes beside the
    // object's own fields, such as 4 with "webpageUrl".
    if (mediaObject.index() > 0) {
        BRDictionary::Writer media;
        media("mediaType", int(mediaObject.index()));
        std::visit([&](const auto& object) { listFields(object, media); }, mediaObject);
        message.map[QString("mediaObject")] = media.map;
    }
    return message.map;
}

void BRMediaMessage::decodeFromNSDict(const QCborMap& dictionary)
{
    const BRDictionary::Reader message{dictionary};
    listFields(*this, message);
    if (const QCborValue given = dictionary[QString("mediaObject")]; given.isMap()) {
        const BRDictionary::Reader media{given.toMap()};
        // The alternative must be chosen before its fields are read, since the visit fills
        // whichever one is held. A number without an alternative, such as 9, leaves the object as
        // it was.
        BRDictionary::choose(mediaObject, given[QString("mediaType")].toInteger());
        std::visit([&](auto& object) { listFields(object, media); }, mediaObject);
    }
}
