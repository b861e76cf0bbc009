#include "ui/screens/NavigationController.h"

#include "ui/view/Animation.h"

#include <QScopedValueRollback>

namespace {

constexpr double kEdgeWidth = 20;
constexpr double kFlingSpeed = 500;

/// Puts two screens where they stand when the front one has uncovered `share` of the one behind it.
void place(ViewController& front, ViewController& back, double share)
{
    constexpr double kParallax = 0.3;
    front.frameView()->setOrigin({share * Metric::screenWidth, 0});
    back.frameView()->setOrigin({(share - 1) * kParallax * Metric::screenWidth, 0});
}

/// Out of the caller's stack: the screen's own code may still be running there.
void releaseLater(std::shared_ptr<ViewController> screen)
{
    MainQueue::post(Owner::app(), [screen = std::move(screen)] {});
}

} // namespace

NavigationController::NavigationController(std::shared_ptr<ViewController> root) : stack_{std::move(root)}
{
    becomeContainer();
    adopt(*stack_.front());
}

NavigationController::~NavigationController()
{
    for (const auto& screen : {shown_, leaving_, uncovered_}) {
        if (screen && screen->isViewLoaded())
            screen->frameView()->removeFromSuperview();
        if (screen && screen->parentController() == this)
            abandon(*screen);
    }
    for (const auto& screen : stack_)
        abandon(*screen);
}

bool NavigationController::contains(const ViewController* screen) const
{
    return std::ranges::any_of(stack_, [screen](const auto& held) { return held.get() == screen; });
}

void NavigationController::push(std::shared_ptr<ViewController> screen, bool animated)
{
    if (contains(screen.get()))
        return popTo(screen.get(), animated);
    if (NavigationController* other = screen->navigationController())
        other->remove(screen.get(), false);
    Stack stack = stack_;
    stack.push_back(std::move(screen));
    setStack(std::move(stack), animated);
}

void NavigationController::pop(bool animated)
{
    remove(top(), animated);
}

void NavigationController::popTo(const ViewController* screen, bool animated)
{
    const auto found = std::ranges::find(stack_, screen, &Stack::value_type::get);
    if (found != stack_.end())
        setStack({stack_.begin(), found + 1}, animated);
}

void NavigationController::remove(const ViewController* screen, bool animated)
{
    if (screen == root())
        return;
    Stack stack = stack_;
    std::erase_if(stack, [screen](const auto& held) { return held.get() == screen; });
    setStack(std::move(stack), animated);
}

void NavigationController::setStack(Stack stack, bool animated)
{
    for (auto& former : std::exchange(stack_, std::move(stack))) {
        if (contains(former.get()))
            continue;
        // One that still shows keeps its place until it has slid away.
        if (former != shown_ && former != leaving_)
            abandon(*former);
        releaseLater(std::move(former));
    }
    for (const auto& screen : stack_)
        adopt(*screen);
    showTop(animated);
}

void NavigationController::showTop(bool animated)
{
    // Screens push and pop from their own appearance steps; such a change is picked up by the loop.
    if (changing_ || !isViewLoaded())
        return;
    const QScopedValueRollback changing(changing_, true);
    while (shown_ != stack_.back()) {
        finishSlide(animated);
        if (shown_ != stack_.back())
            startSlide(animated && shown_ && isActive());
    }
}

void NavigationController::startSlide(bool animated)
{
    leaving_ = std::exchange(shown_, stack_.back());
    const auto swipedTo = std::exchange(uncovered_, nullptr);
    if (swipedTo && swipedTo != shown_)
        swipedTo->frameView()->removeFromSuperview();

    View* arriving = shown_->frameView();
    view()->addSubview(arriving);
    arriving->userInteractionEnabled = true;
    if (isActive()) {
        if (leaving_)
            leaving_->beginAppearance(false, animated);
        shown_->beginAppearance(true, animated);
    }
    surroundingsChanged(animated);
    if (!animated)
        return finishSlide(false);

    const bool popping = !contains(leaving_.get());
    ViewController& front = popping ? *leaving_ : *shown_;
    ViewController& back = popping ? *shown_ : *leaving_;
    leaving_->frameView()->userInteractionEnabled = false;
    front.frameView()->bringToFront();
    const double from = popping ? front.frameView()->x() / Metric::screenWidth : 1;
    place(front, back, from);
    sliding_.renewLifetime();
    Animation::tween(
        sliding_, Motion::arrive,
        [&front, &back, from, popping](double progress) {
            place(front, back, std::lerp(from, double(popping), progress));
        },
        [this] {
            {
                const QScopedValueRollback changing(changing_, true);
                finishSlide(true);
            }
            showTop(true);
        });
}

void NavigationController::finishSlide(bool animated)
{
    sliding_.renewLifetime();
    if (auto left = std::exchange(leaving_, nullptr)) {
        if (left->parentController() == this) {
            left->frameView()->removeFromSuperview();
            left->frameView()->userInteractionEnabled = true;
            left->endAppearance(animated);
            if (!contains(left.get()))
                abandon(*left);
        }
        releaseLater(std::move(left));
    }
    if (shown_) {
        shown_->frameView()->setOrigin({0, 0});
        shown_->endAppearance(animated);
    }
}

void NavigationController::viewDidLoad()
{
    view()->setClipsToBounds(true);
    auto* swipe = view()->addGesture<PanGesture>(
        PanGesture::Axis::Horizontal, [this](const PanGesture& pan, Gesture::Phase phase) { followSwipe(pan, phase); });
    swipe->precedes = true;
    swipe->shouldReceive = [this](const Touch& touch) {
        return touch.start.x() < kEdgeWidth && stack_.size() > 1 && !leaving_ && !uncovered_;
    };
    swipe->shouldBegin = [this, swipe] {
        return swipe->translation().x() > 0 && stack_.size() > 1 && top()->allowsSwipeBack();
    };
    showTop(false);
}

void NavigationController::followSwipe(const PanGesture& pan, Gesture::Phase phase)
{
    if (phase == Gesture::Phase::Began) {
        uncovered_ = stack_[stack_.size() - 2];
        view()->insertSubviewAtBack(uncovered_->frameView());
    }
    if (!uncovered_)
        return;
    const double share = std::clamp(pan.translation().x() / Metric::screenWidth, 0.0, 1.0);
    place(*shown_, *uncovered_, share);
    if (phase == Gesture::Phase::Began || phase == Gesture::Phase::Changed)
        return;

    const double speed = pan.velocity().x();
    if (phase == Gesture::Phase::Ended && (speed > kFlingSpeed || (share > 0.4 && speed > -kFlingSpeed)))
        return pop();
    Animation::tween(
        sliding_, Motion::leave,
        [this, share](double progress) { place(*shown_, *uncovered_, share * (1 - progress)); },
        [this] { std::exchange(uncovered_, nullptr)->frameView()->removeFromSuperview(); });
}

void NavigationController::viewWillAppear(bool animated)
{
    shown_->beginAppearance(true, animated);
}

void NavigationController::viewDidAppear(bool animated)
{
    if (!leaving_)
        shown_->endAppearance(animated);
}

void NavigationController::viewWillDisappear(bool animated)
{
    shown_->beginAppearance(false, animated);
}

void NavigationController::viewDidDisappear(bool animated)
{
    shown_->endAppearance(animated);
}
