/*
 * Switches one cell between a spinner, a retry button and a sentence. Each show method hides what
 * the others use and sets `waiting_`, from which `turnRing` decides, together with the cell's
 * visibility, whether the spinner runs.
 */
#include "store/parts/ListEndCell.h"

#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/controls/Spinner.h"

ListEndCell::ListEndCell()
    : ring_(contentView()->add<Spinner>()), retry_(contentView()->add<Button>("加载失败，点击重试")),
      sentence_(contentView()->add<Label>(QString(), Type::value, Color::hint))
{
    setBackgroundColor(Color::clear);
    retry_->setStyle(Type::value);
    retry_->setTitleColor(Color::accent);
    sentence_->setAlignment(Qt::AlignHCenter);
}

void ListEndCell::showWaiting()
{
    retry_->setHidden(true);
    sentence_->setHidden(true);
    // Has to be set before `turnRing`, which reads it.
    waiting_ = true;
    turnRing();
}

void ListEndCell::showFailure(std::function<void()> retry)
{
    waiting_ = false;
    turnRing();
    sentence_->setHidden(true);
    retry_->setHidden(false);
    retry_->onTap = std::move(retry);
}

void ListEndCell::showEmpty(const QString& sentence)
{
    waiting_ = false;
    turnRing();
    retry_->setHidden(true);
    sentence_->setHidden(false);
    sentence_->setText(sentence);
}

// A cell that waits for reuse must not keep the window drawing.
void ListEndCell::turnRing()
{
    if (!waiting_ || !isVisible())
        ring_->stop();
    else if (!ring_->isSpinning())
        ring_->start();
}

void ListEndCell::itemChange(ItemChange change, const ItemChangeData& data)
{
    TableViewCell::itemChange(change, data);
    // Qt sends this change after the visibility has switched, so `isVisible()` already gives the
    // new value.
    if (change == ItemVisibleHasChanged && waiting_)
        turnRing();
}

void ListEndCell::layoutSubviews()
{
    TableViewCell::layoutSubviews();
    ring_->setCenter(bounds().center());
    // Button and sentence share the whole cell, which works because the show methods never leave
    // both visible.
    retry_->setFrame(bounds());
    sentence_->setFrame(bounds());
}
