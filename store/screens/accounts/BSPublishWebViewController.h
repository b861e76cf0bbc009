/*
 * A text screen that keeps just the publication's id and loads the content by it.
 */
#pragma once

#include "store/parts/ForeignTextViewController.h"
#include "storecore/model/BSPublish.h"

class StateView;

/// The whole text of a publication.
class BSPublishWebViewController : public ForeignTextViewController {
public:
    explicit BSPublishWebViewController(const BSPublish& publish);

protected:
    void viewDidLoad() override;

private:
    void requestContent();

    const QString publishId_;
    // Null until `viewDidLoad`, so `requestContent` can't be called earlier.
    StateView* failure_ = nullptr;
};
