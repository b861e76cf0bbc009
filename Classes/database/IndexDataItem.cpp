/*
 * Weighs an item by the complement of its time of day, so that 093000 comes out lighter than
 * 080000.
 */
#include "database/IndexDataItem.h"

#include <cstdlib>

quint32 IndexDataItem::sortWeight() const
{
    constexpr int kTimeOfDayDigits = 6;
    const int time = info_time.size() < kTimeOfDayDigits ? -1 : std::atoi(info_time.right(kTimeOfDayDigits).toLatin1());
    return time == -1 ? static_cast<quint32>(type) : ~static_cast<quint32>(time);
}
