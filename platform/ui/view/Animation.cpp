#include "ui/view/Animation.h"

#include "core/MainQueue.h"
#include "ui/view/private/PropertyAnimation.h"

#include <QElapsedTimer>

namespace {

using namespace std::chrono_literals;

struct Tween {
    Owner owner;
    Timing timing;
    std::function<void(double)> step;
    std::function<void()> done;
    QElapsedTimer clock;
    bool over = false;
};

/// One beat moves all animations, so that those started together stay together.
struct Ticker {
    std::vector<std::shared_ptr<Tween>> tweens;
    Timer timer;
    double speed = 1;

    void advance(Tween& tween) const
    {
        const double elapsed = tween.clock.nsecsElapsed() / 1e6 * speed - tween.timing.delay.count();
        if (elapsed < 0)
            return;
        tween.over = elapsed >= tween.timing.duration.count();
        tween.step(tween.over
                       ? 1
                       : QEasingCurve(tween.timing.curve).valueForProgress(elapsed / tween.timing.duration.count()));
        if (tween.over && tween.done && tween.owner.alive())
            tween.done();
    }

    void tick()
    {
        // A copy, because a step may start further animations.
        for (const auto& tween : std::vector(tweens)) {
            if (tween->owner.alive())
                advance(*tween);
        }
        std::erase_if(tweens, [](const auto& tween) { return tween->over || !tween->owner.alive(); });
        if (tweens.empty())
            timer.stop();
    }
};

Ticker& ticker()
{
    static auto* const shared = new Ticker;
    return *shared;
}

} // namespace

void Animation::tween(Owner owner, Timing timing, std::function<void(double)> step, std::function<void()> done)
{
    Ticker& beat = ticker();
    beat.tweens.push_back(std::make_shared<Tween>(Tween{owner, timing, std::move(step), std::move(done)}));
    beat.tweens.back()->clock.start();
    if (!beat.timer.isActive())
        beat.timer.repeat(16ms, [&beat] { beat.tick(); });
}

void Animation::run(Owner owner, Timing timing, const std::function<void()>& changes, Completion completion)
{
    const auto animation = std::make_shared<PropertyAnimation>();
    animation->gather(changes);
    // The views may outlive the owner, and must not be left halfway.
    tween(
        Owner::app(), timing, [animation](double progress) { animation->show(progress); },
        [animation, owner, completion = std::move(completion)] {
            const bool finished = animation->land();
            if (completion && owner.alive())
                completion(finished);
        });
}

void Animation::runIf(bool animated, Owner owner, Timing timing, const std::function<void()>& changes,
                      Completion completion)
{
    if (animated)
        return run(owner, timing, changes, std::move(completion));
    changes();
    if (completion)
        completion(true);
}

void Animation::without(const std::function<void()>& changes)
{
    PropertyAnimation::gatherNothing(changes);
}

bool Animation::isIdle()
{
    return ticker().tweens.empty();
}

void Animation::setSpeed(double factor)
{
    ticker().speed = factor;
}
