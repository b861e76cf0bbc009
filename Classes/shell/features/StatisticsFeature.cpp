#include "core/SerialQueue.h"
#include "shell/features/Features.h"
#include "stats/DictStatistics.h"
#include "stats/StatManager.h"
#include "util/DeviceInfo.h"

#include <cxxabi.h>

namespace {

const auto kProgramStart = std::chrono::steady_clock::now();
std::terminate_handler formerHandler = nullptr;

void logTimeSinceStart(const QString& event)
{
    const std::chrono::duration<double> took = std::chrono::steady_clock::now() - kProgramStart;
    DictStatistics::logBasicTimingEventWithType(EventType::Other, took.count(), event, {}, DeviceInfo::netstate());
}

/// Only the exception's type is recorded: its text may hold what a person has typed.
void logCrash()
{
    const std::type_info* type = abi::__cxa_current_exception_type();
    DictStatistics::logBasicEventWithType(EventType::Other, "crash", type ? type->name() : QString());
    SerialQueue::drainAll(std::chrono::seconds(1));
    formerHandler();
}

class StatisticsFeature : public Feature {
public:
    explicit StatisticsFeature(KemlinDictAppDelegate& app) : Feature(app)
    {
        formerHandler = std::set_terminate(logCrash);
    }
    ~StatisticsFeature() override { std::set_terminate(formerHandler); }

    void launch() override
    {
        MainQueue::post(this, [] { logTimeSinceStart("launch"); });
    }

    void didAppear() override { logTimeSinceStart("app_start_duration"); }

    void didResignActive() override
    {
        counters_.onRunDuration();
        counters_.onRunTimes();
    }

private:
    UsageCounters& counters_ = StatManager::sharedInstance();
};

} // namespace

std::unique_ptr<Feature> makeStatisticsFeature(KemlinDictAppDelegate& app)
{
    return std::make_unique<StatisticsFeature>(app);
}
