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

void UsageCounters::resetAllStats()
{
    const std::lock_guard lock(mutex_);
    params_ = {.nCommitTime = qint64(Clock::seconds()),
               .nStartAppDuration = params_.nStartAppDuration,
               .nPronunciationLoadDuration = params_.nPronunciationLoadDuration,
               .nQueryResultLoadDuration = params_.nQueryResultLoadDuration};
}

void UsageCounters::onClickCorvaneApp(int appCode, bool toOpen)
{
    const std::lock_guard lock(mutex_);
    if (const auto index = std::size_t(qint64(appCode) - StatsParams::kFirstAppCode);
        index < params_.corvaneApps.size())
        ++(toOpen ? params_.corvaneApps[index].open : params_.corvaneApps[index].appStore);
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
