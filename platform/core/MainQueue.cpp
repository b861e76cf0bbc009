/*
 * Brings work to the main thread through Qt's event loop. The free functions attach each step to
 * an Owner, and a delayed step asks for that owner again when it is due. Timer keeps one QTimer
 * and one stored step, so starting it again swaps the step and restarts the countdown.
 */
#include "core/MainQueue.h"

#include <QCoreApplication>
#include <QThread>
#include <QTimer>

bool MainQueue::isCurrent()
{
    const auto* application = QCoreApplication::instance();
    return application && QThread::currentThread() == application->thread();
}

void MainQueue::post(Owner owner, std::function<void()> step)
{
    if (auto* application = QCoreApplication::instance())
        QMetaObject::invokeMethod(application, std::function<void()>(owner.guard(std::move(step))),
                                  Qt::QueuedConnection);
}

void MainQueue::after(Owner owner, std::chrono::milliseconds delay, std::function<void()> step)
{
    auto start = [owner, delay, step = std::move(step)] {
        QTimer::singleShot(delay, Qt::PreciseTimer, QCoreApplication::instance(), [owner, step] {
            if (owner.alive())
                step();
        });
    };
    // From another thread the start itself is posted, so the delay counts from the moment the main
    // loop reaches it.
    if (isCurrent())
        start();
    else
        post(owner, std::move(start));
}

Timer::Timer() = default;
// Defined here because the header only declares QTimer, and unique_ptr needs the whole type to
// delete it.
Timer::~Timer() = default;

void Timer::start(std::chrono::milliseconds delay, std::function<void()> step)
{
    schedule(delay, true, std::move(step));
}

void Timer::repeat(std::chrono::milliseconds interval, std::function<void()> step)
{
    schedule(interval, false, std::move(step));
}

void Timer::stop()
{
    if (timer_)
        timer_->stop();
}

bool Timer::isActive() const
{
    return timer_ && timer_->isActive();
}

void Timer::schedule(std::chrono::milliseconds delay, bool once, std::function<void()> step)
{
    if (!timer_) {
        timer_ = std::make_unique<QTimer>();
        timer_->setTimerType(Qt::PreciseTimer);
        // Connected once; the lambda looks up step_ at each timeout, so later calls need no new
        // connection.
        QObject::connect(timer_.get(), &QTimer::timeout, [this] {
            const auto running = step_; // the step may restart or destroy this timer
            running();
        });
    }
    step_ = std::move(step);
    timer_->setSingleShot(once);
    timer_->start(delay);
}
