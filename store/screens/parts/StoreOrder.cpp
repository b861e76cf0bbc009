/*
 * Sends an order and sorts the reply into three outcomes.
 */
#include "store/parts/StoreOrder.h"

#include "storecore/model/BSResponseObject.h"

void sendStoreOrder(Owner owner, const QUrl& url, std::function<void(OrderOutcome)> done)
{
    StoreClient::order(owner, url, [done = std::move(done)](const StoreReply& reply) {
        // Checked first: an order that may have reached the server must not be reported as
        // refused, or a repeat could carry it out twice.
        if (reply.mayHaveArrived)
            return done(OrderOutcome::Unanswered);
        const bool accepted = reply.value.isObject() && BSMsgApiStatus(reply.value).apiExecutedSuccesfully();
        done(accepted ? OrderOutcome::Accepted : OrderOutcome::Refused);
    });
}
