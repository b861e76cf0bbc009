#include "pronounce/map/PinFilter.h"

namespace {

constexpr int kMostEntries = 5;

PinFilter among(const QString& title, const QList<Recording>& recordings)
{
    return {title, [recordings](const Recording& recording) { return recordings.contains(recording); }};
}

} // namespace

QList<PinFilter> PinFilter::byLanguage(const QList<RecordingSection>& sections)
{
    const qsizetype named = sections.size() > kMostEntries ? kMostEntries - 1 : sections.size();
    QList<PinFilter> filters;
    for (const RecordingSection& section : sections.first(named))
        filters.append(among(section.recordings.first()->langName, section.recordings));
    QList<Recording> others;
    for (const RecordingSection& section : sections.sliced(named))
        others += section.recordings;
    if (!others.isEmpty())
        filters.append(among("其他", others));
    return filters;
}

QList<PinFilter> PinFilter::byVotes(int highest)
{
    const int step = highest / kMostEntries;
    const QList<int> starts = highest < 10   ? QList{0, 1, 2, 3, 4}.mid(0, highest + 1)
                              : highest < 20 ? QList{0, step + 1, 2 * step + 1, 3 * step + 1, 4 * step + 1}
                                             : QList{0, 5, 10, 15, 20};
    QList<PinFilter> filters;
    for (qsizetype index = 0; index < starts.size(); ++index) {
        const int least = starts[index];
        const bool last = index + 1 == starts.size();
        const int most = last ? highest : starts[index + 1] - 1;
        const QString title = last && highest >= 20 ? QString("20票以上")
                              : least == most       ? QString("%1票").arg(least)
                                                    : QString("%1 ~ %2票").arg(least).arg(most);
        filters.append({title, [=](const Recording& recording) {
                            return recording->votes >= least && (last || recording->votes <= most);
                        }});
    }
    return filters;
}
