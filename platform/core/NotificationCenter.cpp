#include "core/NotificationCenter.h"

#include "core/MainQueue.h"

#include <QHash>

#include <vector>

namespace {

struct Observation {
    Owner owner;
    std::function<void(const Notification&)> handler;
    bool removed = false;
};

using Observations = std::vector<std::shared_ptr<Observation>>;

Observations& observationsOf(const QString& name)
{
    static auto* const all = new QHash<QString, Observations>;
    return (*all)[name];
}

} // namespace

void NotificationCenter::observe(Owner owner, const QString& name, std::function<void(const Notification&)> handler)
{
    stopObserving(owner, name);
    observationsOf(name).push_back(std::make_shared<Observation>(Observation{owner, std::move(handler)}));
}

void NotificationCenter::observe(Owner owner, const QString& name, std::function<void()> handler)
{
    observe(owner, name, [handler = std::move(handler)](const Notification&) { handler(); });
}

void NotificationCenter::stopObserving(Owner owner, const QString& name)
{
    Q_ASSERT(MainQueue::isCurrent());
    std::erase_if(observationsOf(name), [&](const auto& observation) {
        observation->removed = observation->owner == owner || !observation->owner.alive();
        return observation->removed;
    });
}

void NotificationCenter::post(const QString& name, const QVariantMap& userInfo)
{
    if (!MainQueue::isCurrent())
        return MainQueue::post(Owner::app(), [=] { post(name, userInfo); });

    const Notification notification{name, userInfo};
    // A copy, because a handler may add or remove observers.
    for (const auto& observation : Observations(observationsOf(name))) {
        if (!observation->removed && observation->owner.alive())
            observation->handler(notification);
    }
}
