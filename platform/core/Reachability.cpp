/*
 * Combines what the network interfaces show with two overrides into one status. Every edit goes
 * through change(), which posts a notification only if the resulting status differs. The first
 * reading is taken when the state is first used, and startMonitoring() repeats it with a timer.
 */
#include "core/Reachability.h"

#include "core/MainQueue.h"
#include "core/NotificationCenter.h"

#include <QNetworkInterface>

#include <optional>

using Reachability::Status;

namespace {

constexpr std::chrono::seconds kPollInterval(5);

/// Read from the interfaces, since the desktop's network service is not there on every machine.
Status systemStatus()
{
    Status best = Status::None;
    for (const auto& interface : QNetworkInterface::allInterfaces()) {
        const bool usable =
            interface.flags().testFlags(QNetworkInterface::IsUp | QNetworkInterface::IsRunning) &&
            std::ranges::any_of(interface.addressEntries(), [](const auto& entry) { return entry.ip().isGlobal(); });
        if (!usable)
            continue;
        // Any other usable interface wins at once, while a "ww" one is only remembered: wwan0
        // beside eth0 gives WiFi, wwan0 alone Cellular.
        if (!interface.name().startsWith("ww"))
            return Status::WiFi;
        best = Status::Cellular;
    }
    return best;
}

struct State {
    // A forced status comes first, then the local server, then the system.
    Status current() const { return forced.value_or(serverIsLocal ? Status::WiFi : system); }

    std::mutex mutex;
    Status system = systemStatus();
    bool serverIsLocal = false;
    std::optional<Status> forced;
};

State& state()
{
    static auto* const shared = new State;
    return *shared;
}

void change(const std::function<void(State&)>& edit)
{
    std::unique_lock lock(state().mutex);
    const Status before = state().current();
    edit(state());
    const bool changed = state().current() != before;
    // Unlocked before posting, because on the main thread the handlers run inside post() and may
    // call status(), which takes the same mutex.
    lock.unlock();
    if (changed)
        NotificationCenter::post(Reachability::kChanged);
}

} // namespace

Status Reachability::status()
{
    const std::lock_guard lock(state().mutex);
    return state().current();
}

void Reachability::startMonitoring()
{
    static auto* const timer = new Timer;
    // The interfaces are read before change() takes the lock, so other threads do not wait for
    // that.
    timer->repeat(kPollInterval, [] { change([now = systemStatus()](State& state) { state.system = now; }); });
}

void Reachability::setServerIsLocal(bool local)
{
    change([&](State& state) { state.serverIsLocal = local; });
}

void Reachability::force(Status status)
{
    change([&](State& state) { state.forced = status; });
}

bool Reachability::isForcedOffline()
{
    const std::lock_guard lock(state().mutex);
    return state().forced == Status::None;
}
