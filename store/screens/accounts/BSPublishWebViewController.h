#pragma once

#include "kit/screens/BSBaseViewController.h"
#include "storecore/model/BSPublish.h"

class ForeignPage;
class StateView;

/// The whole text of a publication.
class BSPublishWebViewController : public BSBaseViewController {
public:
    explicit BSPublishWebViewController(const BSPublish& publish);

protected:
    void viewDidLoad() override;
    void scrollToTop() override;

private:
    void requestContent();

    const QString publishId_;
    ForeignPage* webView_ = nullptr;
    StateView* failure_ = nullptr;
};
