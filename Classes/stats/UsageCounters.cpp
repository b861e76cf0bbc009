#include "stats/UsageCounters.h"

#include "core/Clock.h"

UsageCounters::UsageCounters()
{
    stamp(Stamp::Launch);
}

StatsParams UsageCounters::statsParams() const
{
    const std::lock_guard lock(mutex_);
    return params_;
}

void UsageCounters::onClipboardQueryEvent(const QString& name)
{
    static constexpr std::pair<const char*, Field> kFields[] = {
        {"kClipboardQuery", &StatsParams::nClipboardQuery},
        {"kClipboardQueryClick", &StatsParams::nClipboardQueryClick},
        {"kClipboardNeedActive", &StatsParams::nClipboardNeedActive},
        {"kClipboardActived", &StatsParams::nClipboardActived},
        {"kSetClipboardOn", &StatsParams::nSetClipboardOn},
        {"kSetClipboardOff", &StatsParams::nSetClipboardOff},
    };
    for (const auto& [known, field] : kFields) {
        if (name == known)
            add(field);
    }
}

void UsageCounters::onBootAdsShowEvent(qint64 adId)
{
    const std::lock_guard lock(mutex_);
    ++params_.nSplashAdShow;
    params_.nShowSplashAdId = adId;
}

void UsageCounters::onQueryDuration(QueryKind kind)
{
    const Stamp start = kind == QueryKind::Translation    ? Stamp::Translation
                        : kind == QueryKind::Encyclopedia ? Stamp::Encyclopedia
                                                          : Stamp::Dictionary;
    add(&StatsParams::nQueryDuration, since(start));
}

void UsageCounters::onWordBookDuration()
{
    const std::lock_guard lock(mutex_);
    params_.nWordBookDuration = params_.nDisplayOrderedByDateDuration + params_.nDisplayOrderedByASCDuration;
}

void UsageCounters::add(Field field, qint64 amount)
{
    const std::lock_guard lock(mutex_);
    params_.*field += amount;
}

double UsageCounters::keep(Field field, Stamp start)
{
    const qint64 milliseconds = since(start);
    const std::lock_guard lock(mutex_);
    params_.*field = milliseconds;
    return double(milliseconds) / 1000;
}

void UsageCounters::stamp(Stamp start)
{
    const std::lock_guard lock(mutex_);
    stamps_[start] = Clock::milliseconds();
}

qint64 UsageCounters::since(Stamp start) const
{
    const std::lock_guard lock(mutex_);
    const auto found = stamps_.find(start);
    return found == stamps_.end() ? 0 : std::max<qint64>(0, Clock::milliseconds() - found->second);
}
