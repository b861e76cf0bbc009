#pragma once

#include "kit/screens/BSBaseViewController.h"

class ForeignPage;

/// A publisher's text on a screen of its own.
class ForeignTextViewController : public BSBaseViewController {
public:
    explicit ForeignTextViewController(const QString& title, QString fragment = {});

protected:
    void viewDidLoad() override;
    void scrollToTop() override;
    void show(const QString& fragment);

private:
    const QString fragment_;
    ForeignPage* webView_ = nullptr;
};
