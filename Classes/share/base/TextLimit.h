#pragma once

#include <QString>

#include <algorithm>

/// How long a text may be, and how its service counts.
struct TextLimit {
    enum class Count {
        Plain,
        /// Latin letters count one half; a half that is left over counts as one, or as nothing.
        HalvesRoundedUp,
        HalvesTruncated,
    };

    qsizetype maximum = 140;
    Count count = Count::Plain;

    qsizetype getTextLength(QStringView text) const
    {
        if (count == Count::Plain)
            return text.size();
        const qsizetype halves =
            std::ranges::count_if(text, [](QChar unit) { return unit.unicode() >= 1 && unit.unicode() <= 254; });
        return text.size() - halves + (halves + (count == Count::HalvesRoundedUp)) / 2;
    }

    bool allows(QStringView text) const { return getTextLength(text) <= maximum; }
};
