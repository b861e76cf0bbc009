#include "store/accounts/BSPublishWebViewController.h"

#include "kit/widgets/StateView.h"
#include "store/parts/ForeignPage.h"
#include "store/parts/StoreFailure.h"
#include "store/parts/StoreVisits.h"

BSPublishWebViewController::BSPublishWebViewController(const BSPublish& publish) : publishId_(publish.publishId)
{
    setTitle(publish.title);
    setHidesTabBar(true);
}

void BSPublishWebViewController::viewDidLoad()
{
    BSBaseViewController::viewDidLoad();
    view()->setBackgroundColor(Color::card);
    webView_ = view()->add<ForeignPage>(QMarginsF(Metric::margin, Metric::margin, Metric::margin, Metric::margin));
    webView_->fillSuperview();
    webView_->onWebLink = [this](const QUrl& url) { StoreVisits::openWebPage(*this, url.toEncoded()); };
    failure_ = view()->add<StateView>();
    failure_->fillSuperview();
    requestContent();
}

void BSPublishWebViewController::requestContent()
{
    failure_->setHidden(true);
    startWaiting();
    const QUrl url = BSUtils::podcastRequestUrlWithParams({{"mode", "content"}, {"id", publishId_}});
    StoreClient::getText(this, url, [this](const StoreReply& reply) {
        stopWaiting();
        if (reply)
            webView_->show(reply.value.toString());
        else
            showStoreFailure(*failure_, reply, [this] { requestContent(); });
    });
}

void BSPublishWebViewController::scrollToTop()
{
    webView_->scrollToTop();
}
