#pragma once

#include "standin/StandIn.h"

#include <QJsonArray>

namespace standin {

/// The home feed: a sentence, two slides, seven articles and a book for any day at /infoline, the app list, and the
/// pictures and pages that they name under /feed/.
class FeedService {
public:
    explicit FeedService(StandIn& server);

private:
    Reply infoline(const Request& request);
    Reply article(const Request& request);
    QJsonObject articleEntry(const QString& origin, qint64 number);
    /// "sentences" or "articles", read at the first need.
    QJsonArray texts(const QString& kind);

    StandIn& server_;
    QJsonObject texts_;
};

} // namespace standin
