#include "ui/view/FrameTicker.h"

namespace {

constexpr double kStepMs = 1000.0 / 60;
/// After a longer stall, going on from where it was looks better than a leap.
constexpr qint64 kMostStepsAtOnce = 4;

} // namespace

FrameTicker::FrameTicker()
{
    timer_.setTimerType(Qt::PreciseTimer);
    QObject::connect(&timer_, &QTimer::timeout, [this] { beat(); });
}

void FrameTicker::start(std::function<void()> step)
{
    run_.renewLifetime();
    step_ = std::move(step);
    stepsTaken_ = 0;
    clock_.start();
    timer_.start(qRound(kStepMs));
}

void FrameTicker::stop()
{
    run_.renewLifetime();
    timer_.stop();
}

void FrameTicker::beat()
{
    const double now = clock_.nsecsElapsed() / 1e6;
    const qint64 due = qRound64(now / kStepMs);
    // Timers count whole milliseconds: a steady one drifts, and then leaves a beat without a step or gives it two.
    timer_.start(qRound((due + 1) * kStepMs - now));
    const qint64 steps = std::min(due - std::exchange(stepsTaken_, due), kMostStepsAtOnce);
    auto step = Owner(run_).guard(step_);
    for (qint64 taken = 0; taken < steps; ++taken)
        step();
}
