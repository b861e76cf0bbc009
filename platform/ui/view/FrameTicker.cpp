#include "ui/view/FrameTicker.h"

namespace {

constexpr double kStepsPerSecond = 60;
constexpr std::chrono::milliseconds kBeat{16};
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
    timer_.start(kBeat);
}

void FrameTicker::stop()
{
    run_.renewLifetime();
    timer_.stop();
}

void FrameTicker::beat()
{
    const qint64 due = qRound64(clock_.nsecsElapsed() / 1e9 * kStepsPerSecond);
    const qint64 steps = std::min(due - std::exchange(stepsTaken_, due), kMostStepsAtOnce);
    auto step = Owner(run_).guard(step_);
    for (qint64 taken = 0; taken < steps; ++taken)
        step();
}
