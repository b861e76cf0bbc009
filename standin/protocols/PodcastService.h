#pragma once

#include "standin/StandIn.h"

#include <QSet>

namespace standin {

class StoreService;

/// The store's verified accounts: what they have published, and who follows them.
class PodcastService {
public:
    explicit PodcastService(StandIn& server);

    /// The user who writes an account's own comments.
    static QString ownerOf(const QString& accountId) { return "editor" + accountId; }

private:
    Reply info(const Request& request);
    Reply follow(const Request& request, bool follows);

    StandIn& server_;
    StoreService& store_;
    QMap<QString, QSet<QString>> followers_;
};

} // namespace standin
