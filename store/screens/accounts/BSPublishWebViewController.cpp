/*
 * Fetches the text of one publication and shows it in the inherited text page, or puts a failure
 * view over the page with a way to ask again.
 */
#include "store/accounts/BSPublishWebViewController.h"

#include "kit/widgets/StateView.h"
#include "store/parts/StoreFailure.h"

BSPublishWebViewController::BSPublishWebViewController(const BSPublish& publish)
    : ForeignTextViewController(publish.title), publishId_(publish.publishId)
{
}

void BSPublishWebViewController::viewDidLoad()
{
    ForeignTextViewController::viewDidLoad();
    failure_ = view()->add<StateView>();
    failure_->fillSuperview();
    requestContent();
}

void BSPublishWebViewController::requestContent()
{
    // A retry comes through here too, so the earlier failure has to be hidden before the waiting
    // starts.
    failure_->setHidden(true);
    startWaiting();
    const QUrl url = BSUtils::podcastRequestUrlWithParams({{"mode", "content"}, {"id", publishId_}});
    StoreClient::getText(this, url, [this](const StoreReply& reply) {
        stopWaiting();
        if (reply)
            show(reply.value.toString());
        else
            showStoreFailure(*failure_, reply, [this] { requestContent(); });
    });
}
