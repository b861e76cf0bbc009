#pragma once

#include "standin/StandIn.h"

#include <QJsonArray>

namespace standin {

class StoreService;

/// Comments on the store's items and accounts. Each starts with a few; whoever is logged in may add one.
class CommentService {
public:
    explicit CommentService(StandIn& server);

    /// Newest first, as they are sent. Tests may change them.
    QJsonArray& commentsOn(const QString& itemId);

private:
    Reply add(const Request& request);

    StoreService& store_;
    QMap<QString, QJsonArray> comments_;
    int lastId_ = 0;
};

} // namespace standin
