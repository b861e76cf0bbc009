#pragma once

#include "storecore/protocol/StoreClient.h"

/// Asks the store to do something, such as to add a comment; `done` hears whether it has.
void sendStoreOrder(Owner owner, const QUrl& url, std::function<void(bool accepted)> done);
