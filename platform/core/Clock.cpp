#include "core/Clock.h"

#include <mutex>
#include <optional>

namespace {

struct Adjustment {
    std::mutex mutex;
    std::optional<qint64> stoppedAt;
    qint64 offset = 0;
    std::optional<QTimeZone> zone;
};

Adjustment& adjustment()
{
    static auto* const shared = new Adjustment;
    return *shared;
}

} // namespace

qint64 Clock::milliseconds()
{
    const std::lock_guard lock(adjustment().mutex);
    return adjustment().stoppedAt.value_or(QDateTime::currentMSecsSinceEpoch()) + adjustment().offset;
}

double Clock::seconds()
{
    return double(milliseconds()) / 1000;
}

QDateTime Clock::now()
{
    return local(milliseconds());
}

QDate Clock::today()
{
    return now().date();
}

QDateTime Clock::local(qint64 milliseconds)
{
    const std::lock_guard lock(adjustment().mutex);
    const auto& zone = adjustment().zone;
    return zone ? QDateTime::fromMSecsSinceEpoch(milliseconds, *zone) : QDateTime::fromMSecsSinceEpoch(milliseconds);
}

QDateTime Clock::parse(const QString& text, const QString& format)
{
    QDateTime moment = QDateTime::fromString(text, format);
    const std::lock_guard lock(adjustment().mutex);
    if (const auto& zone = adjustment().zone; zone && moment.isValid())
        moment.setTimeZone(*zone);
    return moment;
}

QTimeZone Clock::timeZone()
{
    const std::lock_guard lock(adjustment().mutex);
    return adjustment().zone ? *adjustment().zone : QTimeZone::systemTimeZone();
}

void Clock::set(const QDateTime& moment)
{
    const std::lock_guard lock(adjustment().mutex);
    adjustment().stoppedAt = moment.toMSecsSinceEpoch();
    adjustment().offset = 0;
}

void Clock::advance(std::chrono::milliseconds span)
{
    const std::lock_guard lock(adjustment().mutex);
    adjustment().offset += span.count();
}

void Clock::setTimeZone(const QTimeZone& zone)
{
    const std::lock_guard lock(adjustment().mutex);
    adjustment().zone = zone;
}

void Clock::reset()
{
    const std::lock_guard lock(adjustment().mutex);
    adjustment().stoppedAt.reset();
    adjustment().offset = 0;
    adjustment().zone.reset();
}
