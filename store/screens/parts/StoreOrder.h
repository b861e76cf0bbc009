#pragma once

#include "storecore/protocol/StoreClient.h"

enum class OrderOutcome {
    Accepted,
    Refused,
    /// It may have been accepted.
    Unanswered,
};

/// Asks the store to do something, such as to add a comment.
void sendStoreOrder(Owner owner, const QUrl& url, std::function<void(OrderOutcome)> done);
