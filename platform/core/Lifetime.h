#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <mutex>

/// The mark that says whether an object still wants answers.
///
/// Views and screens derive from it, so they pass `this` wherever an Owner is asked for. Any other class declares one
/// as its last member, so that it ends before the other members do. A job that can be replaced (a lookup, a load) gets
/// a Lifetime of its own, and `renewLifetime()` drops everything that the former job was still waiting for.
class Lifetime {
public:
    Lifetime();
    ~Lifetime();
    Lifetime(const Lifetime&) = delete;
    Lifetime& operator=(const Lifetime&) = delete;

    /// Drops every outstanding answer and cancels every request, for good.
    void endLifetime();
    /// The same, but calls made from now on are answered again.
    void renewLifetime();

private:
    friend class Owner;
    struct State {
        std::atomic<bool> alive = true;
        std::mutex mutex;
        std::uint64_t lastHook = 0;
        std::map<std::uint64_t, std::function<void()>> hooks;
    };
    std::shared_ptr<State> state_;
};

/// The first argument of every call that answers later: a weak, copyable view of a Lifetime, usable on any thread.
class Owner {
public:
    using Hook = std::uint64_t;

    Owner(const Lifetime& lifetime) : state_(lifetime.state_) {}
    Owner(const Lifetime* lifetime) : state_(lifetime->state_) {}

    /// For objects that live as long as the process.
    static Owner app();

    bool alive() const { return state_->alive; }

    /// Calls `cancel` when the lifetime ends, on the thread that ends it; at once if it has ended already.
    Hook whenEnded(std::function<void()> cancel) const;
    void forget(Hook hook) const;

    /// A callback that does nothing once the lifetime has ended.
    template <class Callback>
    auto guard(Callback callback) const
    {
        return [owner = *this, callback = std::move(callback)](auto&&... arguments) mutable {
            if (owner.alive())
                callback(std::forward<decltype(arguments)>(arguments)...);
        };
    }

    bool operator==(const Owner&) const = default;

private:
    std::shared_ptr<Lifetime::State> state_;
};
