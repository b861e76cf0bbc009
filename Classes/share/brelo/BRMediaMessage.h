#pragma once

#include <QCborMap>
#include <QSize>

#include <optional>
#include <variant>

// What travels to Brelo beside plain text. A null text and absent bytes are left out of the dictionary form; a value of
// the wrong kind reads as absent. `isValid` reports its reason through BRAPIManager::log.

using BRData = std::optional<QByteArray>;

struct BRImageObject {
    BRData imageData;
    QString imageUrl;

    bool isValid() const;
    bool operator==(const BRImageObject&) const = default;
};

struct BRMusicObject {
    QString musicUrl;
    QString musicLowBandUrl;
    QString musicDataUrl;
    QString musicLowBandDataUrl;

    bool isValid() const;
    bool operator==(const BRMusicObject&) const = default;
};

struct BRAppExtendObject {
    QString url;
    QString extInfo;
    BRData fileData;

    bool isValid() const;
    bool operator==(const BRAppExtendObject&) const = default;
};

struct BRWebpageObject {
    QString webpageUrl;

    bool isValid() const;
    bool operator==(const BRWebpageObject&) const = default;
};

struct BRVideoObject {
    QString videoUrl;
    QString videoLowBandUrl;

    bool isValid() const;
    bool operator==(const BRVideoObject&) const = default;
};

/// The index is the "mediaType" of the dictionary form.
using BRMediaObject =
    std::variant<std::monostate, BRImageObject, BRMusicObject, BRAppExtendObject, BRWebpageObject, BRVideoObject>;

struct BRMediaMessage {
    QString title;
    QString description;
    BRData thumbData;
    BRMediaObject mediaObject;
    /// Does not travel. `isValid` takes it from the thumbnail while it is empty.
    QSize thumbImageSize;

    QCborMap encodeToNSDict() const;
    void decodeFromNSDict(const QCborMap& dictionary);
    bool isValid();
};
