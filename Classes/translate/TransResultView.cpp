#include "translate/TransResultView.h"

#include "translate/TransPage.h"
#include "translate/TransProgressView.h"
#include "ui/web/WebView.h"

using namespace std::chrono_literals;

namespace {

constexpr double kBarHeight = 28;
/// From the top of the buttons to the bottom of the view.
constexpr double kBarRise = 47;

} // namespace

TransResultView::TransResultView(TransControllerViewDelegate& buttons)
    : page_(add<WebView>(WebView::Scripts::Off)), buttons_(add<TransControllerView>(buttons)),
      progress_(add<TransProgressView>([this] { onStop(); }))
{
    page_->setAccessibleName("译文");
    page_->onLink = [this](const WebView::Link& link) {
        if (const QString word = TransPage::wordOfLink(link.text); !word.isEmpty())
            onWord(word);
    };
    buttons_->setButtonsEnabled(false);
    setWaiting(false);
}

void TransResultView::setTextToView(const Translation& translation)
{
    load(translation, TransPage::result(translation));
}

void TransResultView::clear()
{
    load({}, {});
}

void TransResultView::load(const Translation& translation, const QString& html)
{
    translation_ = translation;
    page_->loadHtml(html);
    buttons_->setButtonsEnabled(!translation.text.isEmpty());
    setWaiting(false);
}

void TransResultView::beginWaiting()
{
    progress_->showWaiting();
    patience_.start(300ms, [this] { setWaiting(true); });
}

void TransResultView::showProgress(int sentencesDone, int sentenceCount)
{
    progress_->showProgress(sentencesDone, sentenceCount);
}

void TransResultView::setWaiting(bool waiting)
{
    patience_.stop();
    progress_->setHidden(!waiting);
    buttons_->setHidden(waiting);
}

void TransResultView::scrollToTop()
{
    page_->scrollToTop();
}

double TransResultView::buttonsTop() const
{
    return buttons_->frameInWindow().top();
}

void TransResultView::layoutSubviews()
{
    const double barTop = height() - kBarRise;
    page_->setFrame(0, 0, width(), barTop - 8);
    buttons_->setFrame(20, barTop, width() - 40, kBarHeight);
    progress_->setFrame(Metric::margin, barTop, width() - 2 * Metric::margin, kBarHeight);
}
