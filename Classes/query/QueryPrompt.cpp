/*
 * Shows the idle search bar as a text button, with a camera button and a divider on its left where
 * the routes offer a camera. Taps are logged or passed on through the delegate, and layoutSubviews
 * uses the presence of the camera button to share out the width.
 */
#include "query/QueryPrompt.h"

#include "kit/Routes.h"
#include "stats/DictStatistics.h"
#include "ui/controls/Button.h"

namespace {

constexpr double kCameraWidth = 52;
constexpr double kDividerHeight = 20;

} // namespace

QueryPrompt::QueryPrompt(IndexQueryInputViewDelegate* const& delegate) : btnQuery_(add<Button>(kText))
{
    btnQuery_->setTitleColor(Color::prompt);
    btnQuery_->setContentAlignment(Qt::AlignLeft);
    btnQuery_->setContentInsets({12, 0, 0, 0});
    // Captures the caller's pointer by reference, so that pointer must outlive this view. While it
    // is null, a tap is logged and goes no further.
    btnQuery_->onTap = [&delegate] {
        DictStatistics::logBasicEventWithType(EventType::Action, "index_searchbar_click", "flow");
        if (delegate)
            delegate->queryWordTapped();
    };

    // Leaving here keeps btnCamera_ and divider_ null together, which is why the layout tests just
    // one of them.
    if (!routes().openCamera) {
        btnQuery_->setPicture(Picture::icon("search", Metric::toolbarIcon, Color::idle));
        btnQuery_->setPicturePlace(Button::PicturePlace::Before, 8);
        return;
    }
    btnCamera_ = add<Button>(Picture::icon("camera", Metric::barIcon, Color::idle), "摄像头查词", [&delegate] {
        if (delegate)
            delegate->btnCameraTapped();
    });
    divider_ = add();
    divider_->setBackgroundColor(Color::pageSeparator);
}

void QueryPrompt::layoutSubviews()
{
    const double left = btnCamera_ ? kCameraWidth : 0;
    btnQuery_->setFrame(left, 0, width() - left, height());
    if (btnCamera_) {
        btnCamera_->setFrame(0, 0, left, height());
        // Centred vertically: in a bar 44 high the divider starts at (44 - 20) / 2 = 12.
        divider_->setFrame(left, (height() - kDividerHeight) / 2, Metric::hairline(), kDividerHeight);
    }
}
