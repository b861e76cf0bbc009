#pragma once

#include "ui/web/WebView.h"

class Button;
class TextView;

/// A lesson's web view. It reports taps and pinches without taking them from the page, and has an address bar for
/// trying out pages, which is hidden.
class BSWebView : public WebView {
public:
    BSWebView();

    std::function<void(QPointF point)> tappedAt;
    /// With 1 and what the pinch's scale has gained since the last call.
    std::function<void(double factor)> scaleWith;

    TextView* addressBar() const { return addressBar_; }
    Button* goBtn() const { return goBtn_; }

private:
    void initGestureRecognize();
    void initControls();
    void actionGo();

    TextView* addressBar_ = nullptr;
    Button* goBtn_ = nullptr;
    double lastScale_ = 1;
};
