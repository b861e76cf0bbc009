/*
 * Turns a pull past the top or bottom of a list into one loading request. During a drag,
 * refreshScrollViewDidScroll() moves the state between Normal and Ready; letting go far enough, or
 * a key at the end of a LoadMore list, calls trigger(). Loading then holds the list open through
 * its content inset until refreshScrollViewDataSourceDidFinishedLoading() is called. The position
 * is worked out anew at these steps, because the content may have changed its height.
 */
#include "kit/widgets/RefreshTableHeaderView.h"

#include "core/Clock.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"
#include "ui/controls/Spinner.h"
#include "ui/view/Animation.h"

#include <QKeyEvent>

namespace {

using Direction = RefreshTableHeaderView::Direction;

constexpr double kHeaderHeight = 65;
constexpr double kFooterHeight = 35;
constexpr double kArrow = 18;
constexpr double kSign = 20;
constexpr double kGap = 8;

/// For the states normal, ready and loading.
QStringList textsOf(Direction direction)
{
    // The order of the texts must match the State enum, whose value is used as the index in
    // setState().
    switch (direction) {
    case Direction::LoadMore: return {"上拉加载更多", "松手加载更多", "正在加载更多..."};
    case Direction::Refresh: return {"下拉刷新", "松手刷新", "正在刷新..."};
    case Direction::Sync: return {"下拉同步单词本", "松手同步单词本", "正在同步单词本..."};
    case Direction::LoginPrompt: break;
    }
    const QString prompt = "啊，还没登录呢，松手后登录试试吧";
    return {prompt, prompt, "正在登录..."};
}

QString lastRefreshText()
{
    const QDateTime last = RefreshTableHeaderView::lastRefresh();
    if (!last.isValid())
        return {};
    // Whole minutes are cut off, so 59 seconds count as 0. A time in the future gives 0 or less
    // and also reads as just updated. 150 minutes give 2 hours, and 1500 give 1 day.
    const qint64 minutes = last.secsTo(Clock::now()) / 60;
    if (minutes < 1)
        return "刚刚更新";
    if (minutes < 60)
        return QString("%1分钟前更新").arg(minutes);
    return minutes < 24 * 60 ? QString("%1小时前更新").arg(minutes / 60)
                             : QString("%1天前更新").arg(minutes / (24 * 60));
}

} // namespace

RefreshTableHeaderView::RefreshTableHeaderView(ScrollView* list, Direction direction)
    : list_(list), direction_(direction),
      arrow_(add<ImageView>(
          Picture::icon(direction == Direction::LoadMore ? "arrow_up" : "arrow_down", kArrow, Color::title))),
      ring_(add<Spinner>()), status_(add<Label>(QString(), Type::caption, Color::secondary)),
      lastUpdated_(add<Label>(QString(), Type::tag, Color::off))
{
    userInteractionEnabled = direction == Direction::LoadMore;
    list->wheelPulls = true;
    list->content()->addSubview(this);
    followContent();
    setState(State::Normal);
}

void RefreshTableHeaderView::setDirection(Direction direction)
{
    // The arrow's picture and the handling of touches are fixed in the constructor by the first
    // direction, which is why a change must stay among the kinds above the list. Setting the same
    // state again renews the texts.
    direction_ = direction;
    setState(state_);
}

void RefreshTableHeaderView::followContent()
{
    const bool below = direction_ == Direction::LoadMore;
    // When the content is shorter than the list, the footer stands at the visible bottom instead:
    // content of 200 in a list of 600 without inset puts it at 600.
    const double end = std::max(list_->contentSize().height(), list_->height() - list_->contentInset().top());
    setFrame(0, below ? end : -kHeaderHeight, list_->width(), below ? kFooterHeight : kHeaderHeight);
}

void RefreshTableHeaderView::setState(State state)
{
    state_ = state;
    status_->setText(textsOf(direction_)[static_cast<int>(state)]);
    lastUpdated_->setText(direction_ == Direction::Refresh ? lastRefreshText() : QString());
    arrow_->setHidden(state == State::Loading);
    if (state == State::Loading)
        ring_->start({});
    else
        ring_->stop();
    setNeedsLayout();

    Animation::run(this, Motion::flip, [&] { arrow_->setAngle(state == State::Ready ? 180 : 0); });
}

bool RefreshTableHeaderView::isPulledFarEnough() const
{
    // The whole view must be uncovered and a little more: with a maximum offset of 300 the footer
    // needs more than 335, and a header needs less than -65.
    const double offset = list_->contentOffset().y();
    if (direction_ == Direction::LoadMore)
        return offset > list_->maximumOffset().y() + kFooterHeight;
    return offset < -kHeaderHeight;
}

bool RefreshTableHeaderView::isBusy() const
{
    return state_ == State::Loading || (isDataSourceLoading && isDataSourceLoading());
}

void RefreshTableHeaderView::refreshScrollViewDidScroll()
{
    followContent();
    // Once the finger is off, the list's own movement no longer changes the state.
    if (!list_->isDragging() || isBusy())
        return;
    const State state = isPulledFarEnough() ? State::Ready : State::Normal;
    // The age of the last refresh can change during a pull while the state does not, and then the
    // label needs renewing.
    const bool timeHasPassed =
        direction_ == Direction::Refresh && list_->contentOffset().y() < 0 && lastUpdated_->text() != lastRefreshText();
    if (state != state_ || timeHasPassed)
        setState(state);
}

void RefreshTableHeaderView::refreshScrollViewDidEndDragging()
{
    if (isBusy() || !isPulledFarEnough()) {
        // Scrolling stops updating the state while the data source is busy, so a Ready look from
        // before that is taken back here.
        if (state_ == State::Ready)
            setState(State::Normal);
        return;
    }
    trigger();
}

// The list gets the key all the same: its last row may not be the current one yet.
bool RefreshTableHeaderView::keyPressed(const QKeyEvent& key)
{
    const bool goesDown = QList{Qt::Key_Down, Qt::Key_PageDown, Qt::Key_End}.contains(key.key()) &&
                          !(key.modifiers() & (Qt::ControlModifier | Qt::AltModifier));
    // The list must already stand at its end, so the key that brings it there does not load yet.
    if (direction_ == Direction::LoadMore && goesDown && !isBusy() &&
        list_->contentOffset().y() >= list_->maximumOffset().y())
        trigger();
    return false;
}

void RefreshTableHeaderView::trigger()
{
    // Loading is set before the callback, so that a callback which finishes at once finds that
    // state and can end it. In the other order the view would stay loading.
    beginLoading();
    if (onTriggerRefresh)
        onTriggerRefresh();
}

void RefreshTableHeaderView::beginLoading()
{
    followContent();
    setState(State::Loading);
    holdListOpen(true);
}

void RefreshTableHeaderView::refreshScrollViewDataSourceDidFinishedLoading()
{
    followContent();
    // The call may come after a load that this view did not show; then the list's inset is left
    // alone.
    if (state_ != State::Loading)
        return;
    setState(State::Normal);
    holdListOpen(false);
}

void RefreshTableHeaderView::holdListOpen(bool open)
{
    // The inset on this view's edge is either its own height or 0, whatever stood there before.
    // The other edges keep theirs.
    QMarginsF inset = list_->contentInset();
    if (direction_ == Direction::LoadMore)
        inset.setBottom(open ? kFooterHeight : 0);
    else
        inset.setTop(open ? kHeaderHeight : 0);
    list_->setContentInset(inset, true);
}

void RefreshTableHeaderView::layoutSubviews()
{
    // Sign, gap and text are centred as one block: with width 375 and text 100, the sign starts at
    // 124 and the text at 152.
    const double textWidth = std::ceil(std::max(measureText(status_->text(), status_->style()).width(),
                                                measureText(lastUpdated_->text(), lastUpdated_->style()).width()));
    const double first = status_->style().lineHeight;
    // Without a time the second line takes no height, and the status is centred alone.
    const double second = lastUpdated_->text().isEmpty() ? 0 : lastUpdated_->style().lineHeight;
    // The home feed is pulled from under the status strip.
    const double middle = std::round((height() + (direction_ == Direction::Refresh ? Metric::statusBar : 0)) / 2);
    const double left = std::round((width() - kSign - kGap - textWidth) / 2);
    const double top = std::round(middle - (first + second) / 2);

    arrow_->setFrame(left, middle - kSign / 2, kSign, kSign);
    ring_->setFrame(arrow_->frame());
    status_->setFrame(left + kSign + kGap, top, textWidth, first);
    lastUpdated_->setFrame(left + kSign + kGap, top + first, textWidth, second);
}
