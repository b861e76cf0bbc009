#pragma once

#include <atomic>
#include <functional>
#include <mutex>

/// The time for which one import of a book is what the library holds. It keeps whoever still has the book open from
/// writing into the files and catalogs of its successor, or from bringing a deleted book back. Usable on any thread.
class Edition {
public:
    bool isCurrent() const { return current_; }

    /// Runs `write` unless the edition has ended, and keeps it from ending meanwhile.
    bool whileCurrent(const std::function<bool()>& write)
    {
        const std::lock_guard lock(mutex_);
        return current_ && write();
    }

    /// Runs `change` with no write under way. If it succeeds, the edition has ended.
    bool endWith(const std::function<bool()>& change)
    {
        const std::lock_guard lock(mutex_);
        const bool changed = change();
        current_ = current_ && !changed;
        return changed;
    }

private:
    std::mutex mutex_;
    std::atomic<bool> current_ = true;
};
