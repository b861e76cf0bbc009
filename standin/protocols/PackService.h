#pragma once

#include "standin/StandIn.h"

namespace standin {

/// Offers the offline packs: their catalogue at /appapi/dblist and their files below /packs/. Takes the records of
/// downloads at /appapi/dbrec, and names the test group at /appapi/userconfig.
class PackService {
public:
    struct Pack {
        QString productId;
        QString name;
        QString file;
        /// As OfflineDictRecord counts them.
        int content = 2;
        int language = 0;
        int version = 1;
        /// Versions before this one must not be used any more.
        int minVersion = 1;
        qint64 entries = 0;
        QByteArray bytes;
    };

    explicit PackService(StandIn& server);

    /// For tests to change: a newer version, other bytes.
    Pack& pack(const QString& productId);
    /// Those whose files the build has made.
    std::vector<Pack>& packs();

private:
    Reply catalogue(const Request& request);
    Reply download(const Request& request);

    std::optional<std::vector<Pack>> packs_;
};

} // namespace standin
