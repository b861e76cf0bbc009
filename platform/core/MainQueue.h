#pragma once

#include "core/Lifetime.h"

#include <chrono>
#include <functional>

class QTimer;

namespace MainQueue {

bool isCurrent();

/// Runs `step` on the main thread, never inside this call, in the order of posting. Callable from any thread.
void post(Owner owner, std::function<void()> step);

/// Runs `step` on the main thread after `delay`. Callable from any thread.
void after(Owner owner, std::chrono::milliseconds delay, std::function<void()> step);

} // namespace MainQueue

/// A delayed or repeating call on the main thread that can be taken back. Starting it again replaces the pending call.
class Timer {
public:
    Timer();
    ~Timer();

    void start(std::chrono::milliseconds delay, std::function<void()> step);
    void repeat(std::chrono::milliseconds interval, std::function<void()> step);
    void stop();
    bool isActive() const;

private:
    void schedule(std::chrono::milliseconds delay, bool once, std::function<void()> step);

    std::unique_ptr<QTimer> timer_;
    std::function<void()> step_;
};
