#include "store/parts/StoreOrder.h"

#include "storecore/model/BSResponseObject.h"

void sendStoreOrder(Owner owner, const QUrl& url, std::function<void(bool)> done)
{
    StoreClient::order(owner, url, [done = std::move(done)](const StoreReply& reply) {
        done(reply.value.isObject() && BSMsgApiStatus(reply.value).apiExecutedSuccesfully());
    });
}
