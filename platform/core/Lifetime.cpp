#include "core/Lifetime.h"

Lifetime::Lifetime() : state_(std::make_shared<State>()) {}

Lifetime::~Lifetime()
{
    endLifetime();
}

void Lifetime::endLifetime()
{
    decltype(State::hooks) hooks;
    {
        const std::lock_guard lock(state_->mutex);
        state_->alive = false;
        hooks.swap(state_->hooks);
    }
    for (auto& [id, cancel] : hooks)
        cancel();
}

void Lifetime::renewLifetime()
{
    endLifetime();
    state_ = std::make_shared<State>();
}

Owner Owner::app()
{
    static const auto* const endless = new Lifetime;
    return endless;
}

Owner::Hook Owner::whenEnded(std::function<void()> cancel) const
{
    {
        const std::lock_guard lock(state_->mutex);
        if (state_->alive) {
            state_->hooks.emplace(++state_->lastHook, std::move(cancel));
            return state_->lastHook;
        }
    }
    cancel();
    return 0;
}

void Owner::forget(Hook hook) const
{
    // What the hook captured is released outside the lock: its destructor may come back here.
    std::unique_lock lock(state_->mutex);
    const auto released = state_->hooks.extract(hook);
    lock.unlock();
}
