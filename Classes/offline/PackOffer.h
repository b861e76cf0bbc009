#pragma once

#include "lookup/OfflineDictRecord.h"

#include <QUrl>

#include <vector>

/// One line of the server's catalogue of offline packs.
struct PackOffer {
    OfflineDictRecord record;
    /// Installed versions before this one are outdated.
    int minVersion = 0;
    QUrl url;
    /// Of the file, in lower-case hexadecimal.
    QString sha256;

    /// Nothing when the line is incomplete or unsafe.
    static std::optional<PackOffer> fromMap(const QVariantMap& fields);
    QVariantMap toMap() const;

    /// The usable lines of an answer; nothing when it is no catalogue at all.
    static std::optional<std::vector<PackOffer>> parseCatalogue(const QByteArray& json);
};
