#pragma once

#include "core/MainQueue.h"

#include <QString>

#include <condition_variable>
#include <deque>
#include <thread>
#include <type_traits>

/// One worker thread that runs jobs one at a time, in the order of submission.
class SerialQueue {
public:
    explicit SerialQueue(QString name);
    /// Finishes the jobs that were submitted.
    ~SerialQueue();

    void post(std::function<void()> job);

    /// Runs `operation` on the queue, then `finish` on the main thread with what it returned.
    ///
    /// The operation runs even when the owner has gone, so that a write is never lost; it must therefore capture
    /// values, never the owner's `this`.
    template <class Operation, class Finish>
    void run(Owner owner, Operation operation, Finish finish)
    {
        post([owner, operation = std::move(operation), finish = std::move(finish)]() mutable {
            if constexpr (std::is_void_v<std::invoke_result_t<Operation&>>) {
                operation();
                MainQueue::post(owner, std::move(finish));
            } else {
                auto result = std::make_shared<std::invoke_result_t<Operation&>>(operation());
                MainQueue::post(owner, [result, finish = std::move(finish)]() mutable { finish(std::move(*result)); });
            }
        });
    }

    bool isCurrent() const;

    /// Blocks until every job submitted so far is done, or the time is up. For termination and for tests.
    bool drain(std::chrono::milliseconds limit = std::chrono::seconds(30));
    /// The same for every queue of the process, with all that their jobs submit meanwhile.
    static bool drainAll(std::chrono::milliseconds limit);

private:
    void work();

    const QString name_;
    mutable std::mutex mutex_;
    std::condition_variable changed_;
    std::deque<std::function<void()>> jobs_;
    std::uint64_t submitted_ = 0;
    std::uint64_t done_ = 0;
    bool closing_ = false;
    std::thread thread_;
};
