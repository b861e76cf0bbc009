#include "translate/TransProgressView.h"

#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/controls/ProgressView.h"
#include "ui/controls/Spinner.h"

using namespace std::chrono_literals;

namespace {

constexpr double kStopWidth = 56;
constexpr double kGap = 8;

} // namespace

TransProgressView::TransProgressView(std::function<void()> onStop)
    : ring_(add<Spinner>()), label_(add<Label>(QString(), Type::value, Color::secondary)), bar_(add<ProgressView>()),
      stop_(add<Button>("停止", Button::Kind::Secondary, std::move(onStop)))
{
    connect(this, &View::visibleChanged, this, [this] { setNeedsLayout(); });
}

void TransProgressView::showWaiting()
{
    label_->setText("正在翻译…");
    bar_->setHidden(true);
    stop_->setHidden(true);
    setNeedsLayout();
}

void TransProgressView::showProgress(int sentencesDone, int sentenceCount)
{
    label_->setText(QStringLiteral("正在离线翻译 %1 / %2 句").arg(sentencesDone).arg(sentenceCount));
    bar_->setProgress(double(sentencesDone) / sentenceCount);
    bar_->setHidden(false);
    stop_->setHidden(false);
    setNeedsLayout();
}

void TransProgressView::layoutSubviews()
{
    if (isVisible() && bar_->isHidden())
        ring_->start(0ms);
    else
        ring_->stop();

    if (bar_->isHidden()) {
        ring_->setCenter({ring_->width() / 2, height() / 2});
        label_->setFrame(bounds().adjusted(ring_->width() + kGap, 0, 0, 0));
        return;
    }
    const double room = width() - kStopWidth - 2 * kGap;
    label_->setFrame(0, 0, room, Type::value.lineHeight);
    bar_->setFrame(0, height() - bar_->height(), room, bar_->height());
    stop_->setFrame(width() - kStopWidth, 0, kStopWidth, height());
}
