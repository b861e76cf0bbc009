/*
 * Runs jobs on a worker thread that starts with the first job. Two counters under the queue's
 * mutex, jobs submitted and jobs done, let drain() wait for a given point. A registry of the
 * living queues and a total count let drainAll() notice work that arrives while it waits.
 */
#include "core/SerialQueue.h"

#include <QDebug>

#include <pthread.h>
#include <set>

namespace {

struct Registry {
    std::mutex mutex;
    std::set<SerialQueue*> queues;
    /// How many jobs were ever given to any of them.
    std::atomic<std::uint64_t> submitted = 0;
};

Registry& registry()
{
    static auto* const shared = new Registry;
    return *shared;
}

} // namespace

SerialQueue::SerialQueue(QString name) : name_(std::move(name))
{
    const std::lock_guard lock(registry().mutex);
    registry().queues.insert(this);
}

SerialQueue::~SerialQueue()
{
    {
        // closing_ changes under mutex_, so the worker cannot miss it between its check and its
        // wait.
        const std::scoped_lock lock(registry().mutex, mutex_);
        registry().queues.erase(this);
        closing_ = true;
    }
    changed_.notify_all();
    // Without any job there was never a thread. Otherwise this waits until the remaining jobs have
    // run.
    if (thread_.joinable())
        thread_.join();
}

void SerialQueue::post(std::function<void()> job)
{
    {
        const std::lock_guard lock(mutex_);
        jobs_.push_back(std::move(job));
        ++submitted_;
        ++registry().submitted;
        if (!thread_.joinable())
            thread_ = std::thread([this] { work(); });
    }
    changed_.notify_all();
}

bool SerialQueue::isCurrent() const
{
    const std::lock_guard lock(mutex_);
    return std::this_thread::get_id() == thread_.get_id();
}

bool SerialQueue::drain(std::chrono::milliseconds limit)
{
    std::unique_lock lock(mutex_);
    // The goal is fixed at the call: with 5 submitted and 3 done it waits for the fifth, whatever
    // is posted later.
    return changed_.wait_for(lock, limit, [this, wanted = submitted_] { return done_ >= wanted; });
}

bool SerialQueue::drainAll(std::chrono::milliseconds limit)
{
    using namespace std::chrono;
    const auto deadline = steady_clock::now() + limit;
    bool drained = true;
    std::uint64_t submitted = 0;
    // A job may give work to a queue that was waited for already, or make a new one.
    do {
        submitted = registry().submitted;
        std::unique_lock lock(registry().mutex);
        // Copied so that the registry is free during the wait, since a job that makes a queue
        // needs its lock.
        const auto queues = registry().queues;
        lock.unlock();
        // They are destroyed on the main thread, where this runs.
        for (auto* queue : queues)
            drained &= queue->drain(duration_cast<milliseconds>(deadline - steady_clock::now()));
    } while (submitted != registry().submitted && steady_clock::now() < deadline);
    return drained && submitted == registry().submitted;
}

void SerialQueue::work()
{
    // Linux allows 15 bytes for a thread's name besides the closing zero.
    pthread_setname_np(pthread_self(), name_.toUtf8().left(15).constData());
    std::unique_lock lock(mutex_);
    while (true) {
        changed_.wait(lock, [this] { return closing_ || !jobs_.empty(); });
        // Reached with no jobs only when closing, so whatever was queued has run first.
        if (jobs_.empty())
            return;
        auto job = std::move(jobs_.front());
        jobs_.pop_front();
        // Unlocked so that the job may post to its own queue.
        lock.unlock();
        try {
            job();
        } catch (const std::exception& error) {
            qWarning() << "A job on" << name_ << "failed:" << error.what();
        }
        // Destroys what the job captured before it counts as done, and outside the lock.
        job = nullptr;
        lock.lock();
        ++done_;
        changed_.notify_all();
    }
}
