#include "result/IndexTopQueryInputView.h"

#include "result/QueryPrompt.h"

namespace {

constexpr double sideMargin = 17;
constexpr double barHeight = 40;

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
    prompt_->setFrame(sideMargin, (height() - barHeight) / 2, width() - 2 * sideMargin, barHeight);
}
