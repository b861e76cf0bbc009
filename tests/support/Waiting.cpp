/*
 * Waits by running a Qt event loop in short spans, so that events and timers go on meanwhile.
 */
#include "testsupport/Waiting.h"

#include "core/SerialQueue.h"

#include <QDeadlineTimer>
#include <QEventLoop>
#include <QTimer>

namespace {

/// A real loop, not processEvents(), so that deleteLater() works as it does in the app.
void runLoopFor(std::chrono::milliseconds span)
{
    QEventLoop loop;
    QTimer::singleShot(span, Qt::PreciseTimer, &loop, &QEventLoop::quit);
    loop.exec();
}

} // namespace

bool waitUntil(const std::function<bool()>& condition, std::chrono::milliseconds limit)
{
    const QDeadlineTimer deadline(limit);
    // The condition is tested before the deadline, so it gets one try even with a limit of 0.
    while (!condition()) {
        if (deadline.hasExpired())
            return false;
        runLoopFor(std::chrono::milliseconds(3));
    }
    return true;
}

void settle()
{
    constexpr int kRounds = 5;
    // Queued work may hand something to the main loop, which may queue more; five rounds follow
    // such a chain for a few links.
    for (int round = 0; round < kRounds; ++round) {
        SerialQueue::drainAll(std::chrono::seconds(30));
        runLoopFor(std::chrono::milliseconds(1));
    }
}
