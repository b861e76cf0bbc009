/*
 * Keeps a list of handlers for each name and calls them in turn. The lists have no lock: observe()
 * asserts the main thread, and post() moves itself there.
 */
#include "core/NotificationCenter.h"

#include "core/MainQueue.h"

#include <QHash>

#include <vector>

namespace {

struct Observation {
    Owner owner;
    std::function<void(const Notification&)> handler;
};

using Observations = std::vector<std::shared_ptr<Observation>>;

Observations& observationsOf(const QString& name)
{
    // Never deleted, so it can still be used while other statics are being destroyed.
    static auto* const all = new QHash<QString, Observations>;
    return (*all)[name];
}

} // namespace

void NotificationCenter::observe(Owner owner, const QString& name, std::function<void(const Notification&)> handler)
{
    Q_ASSERT(MainQueue::isCurrent());
    // Observers whose owner has ended stay in the list, skipped by post(), until somebody observes
    // the same name again.
    std::erase_if(observationsOf(name), [](const auto& observation) { return !observation->owner.alive(); });
    observationsOf(name).push_back(std::make_shared<Observation>(Observation{owner, std::move(handler)}));
}

void NotificationCenter::observe(Owner owner, const QString& name, std::function<void()> handler)
{
    observe(owner, name, [handler = std::move(handler)](const Notification&) { handler(); });
}

void NotificationCenter::post(const QString& name, const QVariantMap& userInfo)
{
    if (!MainQueue::isCurrent())
        return MainQueue::post(Owner::app(), [=] { post(name, userInfo); });

    const Notification notification{name, userInfo};
    // A copy, because a handler may add observers.
    for (const auto& observation : Observations(observationsOf(name))) {
        // Asked right before each call, because an earlier handler may have ended this owner.
        if (observation->owner.alive())
            observation->handler(notification);
    }
}
