#include "reader/section/PageGesture.h"

#include "ui/view/View.h"

using namespace std::chrono_literals;

namespace {

constexpr auto kRest = 400ms;
/// A mouse that takes longer to leave its place is aiming.
constexpr qint64 kAimingMs = 200;
/// Along the right and the bottom edge, clear of the text.
constexpr QMarginsF kGrip(0, 0, 16, 32);

} // namespace

bool PageGesture::touchBegan()
{
    for (const View* inner = touch().view; inner && inner != view(); inner = inner->superview()) {
        if (inner->takesTaps() || inner->isModal)
            return false;
    }
    kind_ = Kind::Undecided;
    startTime_ = touch().time;
    isOnGrip_ = !takesDrags && !(view()->bounds() - kGrip).contains(location());
    onTouchDown();
    if (touch().tapCount == 2 && takesDoubleClick(touch()))
        begin(Kind::Words);
    else if (!isOnGrip_)
        resting_.start(kRest, [this] { begin(Kind::Words); });
    return true;
}

void PageGesture::touchMoved()
{
    if (kind_ == Kind::Undecided && (leftItsPlace() || touch().second))
        decide();
    if (recognised())
        report(Phase::Changed);
}

void PageGesture::decide()
{
    resting_.stop();
    const QPointF way = touch().position - touch().start;
    const bool sideways = std::abs(way.x()) > std::abs(way.y());
    if (touch().isMouse && !isOnGrip_ && (!sideways || touch().time - startTime_ > kAimingMs))
        begin(Kind::Letters);
    else if (sideways && takesDrags && !touch().second)
        begin(Kind::Drag);
    else
        giveUp();
}

void PageGesture::begin(Kind kind)
{
    if (!recognise())
        return;
    kind_ = kind;
    report(Phase::Began);
}

void PageGesture::touchEnded()
{
    resting_.stop();
    if (kind_ != Kind::Undecided)
        report(Phase::Ended);
    else if (!leftItsPlace() && recognise())
        onTap(touch());
}

void PageGesture::touchCancelled()
{
    resting_.stop();
    // A gesture inside the page may claim a touch before this one has heard of it.
    if (recognised())
        report(Phase::Cancelled);
}

void PageGesture::report(Phase phase)
{
    if (kind_ == Kind::Drag)
        onDrag(phase, touch().position.x() - touch().start.x());
    else
        onSelect(phase, touch(), kind_ == Kind::Words);
}
