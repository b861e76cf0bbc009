#pragma once

#include "kit/widgets/KLPopUpMenuView.h"
#include "pronounce/map/PinFilter.h"

/// A menu of filters. Its title names the one in force, and while there is one, a last entry takes it away.
class PinFilterMenu : public KLPopUpMenuView {
public:
    PinFilterMenu(QString allTitle, QList<PinFilter> filters);

    /// A person has chosen an entry.
    std::function<void()> onChosen;

    bool passes(const Recording& recording) const { return !chosen_ || filters_[*chosen_].passes(recording); }
    void reset() { choose({}); }

private:
    void choose(std::optional<int> filter);

    const QString allTitle_;
    const QList<PinFilter> filters_;
    std::optional<int> chosen_;
};
