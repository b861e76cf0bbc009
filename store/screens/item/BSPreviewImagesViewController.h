#pragma once

#include "kit/screens/BSBaseViewController.h"
#include "ui/lists/ScrollView.h"

class PageControl;

/// An item's screenshots, one a page, with the neighbours showing at the sides.
class BSPreviewImagesViewController : public BSBaseViewController, private ScrollViewDelegate {
public:
    /// Starts at the first page when `index` is none of them.
    BSPreviewImagesViewController(QStringList images, int index);

protected:
    void viewDidLoad() override;

private:
    void scrollViewDidScroll(ScrollView& pages) override;

    const QStringList images_;
    const int index_;
    PageControl* pageControl_ = nullptr;
};
