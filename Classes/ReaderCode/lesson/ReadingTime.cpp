#include "lesson/ReadingTime.h"

#include "core/Clock.h"
#include "stats/DictStatistics.h"

void ReadingTime::readResume()
{
    startTime_ = startTime_.value_or(Clock::seconds());
}

void ReadingTime::readInterupt()
{
    if (const auto start = std::exchange(startTime_, std::nullopt))
        duration_ = duration_.value_or(0) + std::max(0.0, Clock::seconds() - *start);
}

void ReadingTime::readEnd()
{
    readInterupt();
    if (const auto duration = std::exchange(duration_, std::nullopt))
        DictStatistics::logBasicCarvileEventWithType(EventType::Show, "subbook", {}, bookId_, *duration);
}
