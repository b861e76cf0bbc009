/*
 * Shows a spinner and a text side by side, but only after 300 ms of being visible. The constructor
 * and each change of visibility go through restart, which blanks the line and begins the wait
 * anew.
 */
#include "result/WaitingLine.h"

#include "ui/controls/Label.h"
#include "ui/controls/Spinner.h"

using namespace std::chrono_literals;

WaitingLine::WaitingLine(const QString& text)
    : ring_(add<Spinner>()), label_(add<Label>(text, Type::value, Color::secondary))
{
    label_->sizeToFit();
    restart();
}

void WaitingLine::layoutSubviews()
{
    constexpr double kGap = 8;
    // Ring, gap and text are centred as one: 20 + 8 + 100 in a width of 200 start at 36.
    const double left = std::round((width() - ring_->width() - kGap - label_->width()) / 2);
    ring_->setCenter({left + ring_->width() / 2, height() / 2});
    label_->setFrame(left + ring_->width() + kGap, 0, label_->width(), height());
}

void WaitingLine::itemChange(ItemChange change, const ItemChangeData& data)
{
    View::itemChange(change, data);
    if (change == ItemVisibleHasChanged)
        restart();
}

void WaitingLine::restart()
{
    // A delay still running is stopped first, or it would show the ring after the line was hidden.
    delay_.stop();
    ring_->stop();
    label_->setHidden(true);
    if (!isVisible())
        return;
    delay_.start(300ms, [this] {
        ring_->start(0ms);
        label_->setHidden(false);
    });
}
