#include "lesson/BSWebView.h"

#include "ui/controls/Button.h"
#include "ui/controls/TextView.h"

BSWebView::BSWebView()
{
    resize({Metric::screenWidth, Metric::screenHeight});
    initGestureRecognize();
    initControls();
}

void BSWebView::initGestureRecognize()
{
    const auto point = std::make_shared<QPointF>();
    auto* tap = addGesture<TapGesture>([this, point] {
        if (tappedAt)
            tappedAt(*point);
    });
    tap->exclusive = false;
    tap->shouldReceive = [this, point](const Touch& touch) {
        *point = touch.in(this);
        return true;
    };

    auto* pinch = addGesture<PinchGesture>([this](double step, QPointF) {
        const double scale = lastScale_ * step;
        const double factor = 1 - (std::exchange(lastScale_, scale) - scale);
        if (scaleWith)
            scaleWith(factor);
    });
    pinch->exclusive = false;
    pinch->shouldReceive = [this](const Touch&) {
        lastScale_ = 1;
        return true;
    };
}

void BSWebView::initControls()
{
    addressBar_ = add<TextView>();
    addressBar_->setFrame(8, 58, width() - 70, Metric::row);
    addressBar_->setBackgroundColor(Color::card);
    addressBar_->setStyle({20, 26});
    addressBar_->setHidden(true);
    goBtn_ = add<Button>("Go", Button::Kind::Secondary, [this] { actionGo(); });
    goBtn_->setFrame(width() - 60, 58, 50, Metric::row);
    goBtn_->setHidden(true);
}

void BSWebView::actionGo()
{
    endEditing();
    addressBar_->setHidden(true);
    goBtn_->setHidden(true);
    loadUrl(QUrl(addressBar_->text().trimmed()));
}
