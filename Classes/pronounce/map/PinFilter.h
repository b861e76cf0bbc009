#pragma once

#include "pronounce/world/KLPronounceData.h"

#include <functional>

/// An entry of one of the map's two menus: its title, and which recordings it lets through.
struct PinFilter {
    /// At most five: when there are more languages, the last entry stands for all from the fifth on.
    static QList<PinFilter> byLanguage(const QList<RecordingSection>& sections);
    /// At most five ranges, cut to suit the highest count.
    static QList<PinFilter> byVotes(int highest);

    QString title;
    std::function<bool(const Recording&)> passes;
};
