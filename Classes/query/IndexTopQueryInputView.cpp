/*
 * Lays out one `QueryPrompt` as a bar with fixed side margins, centred in the view's height.
 */
#include "query/IndexTopQueryInputView.h"

#include "query/QueryPrompt.h"

namespace {

constexpr double kSideMargin = 17;
constexpr double kBarHeight = 40;

} // namespace

IndexTopQueryInputView::IndexTopQueryInputView() : prompt_(add<QueryPrompt>(delegate))
{
    passesTouches = true;
    prompt_->setBackgroundColor(Color::card);
    prompt_->setCornerRadius(Metric::buttonRadius);
    resize({Metric::screenWidth, 78});
}

void IndexTopQueryInputView::layoutSubviews()
{
    // At the initial height of 78 the bar starts at (78 - 40) / 2 = 19.
    prompt_->setFrame(kSideMargin, (height() - kBarHeight) / 2, width() - 2 * kSideMargin, kBarHeight);
}
