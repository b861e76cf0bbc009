/*
 * Fills a pop-up menu with one entry per filter and keeps its title, the chosen index and the
 * extra last entry in step through choose().
 */
#include "pronounce/map/PinFilterMenu.h"

namespace {

constexpr int kAllEntry = 1000;

} // namespace

PinFilterMenu::PinFilterMenu(QString allTitle, QList<PinFilter> filters)
    : allTitle_(std::move(allTitle)), filters_(std::move(filters))
{
    setTitle(allTitle_);
    setButtonHeight(Metric::inputBar);
    for (int index = 0; index < filters_.size(); ++index)
        addButton(filters_[index].title, index);
    onClick = [this](int entry) {
        choose(entry == kAllEntry ? std::nullopt : std::optional(entry));
        onChosen();
    };
}

void PinFilterMenu::choose(std::optional<int> filter)
{
    // The extra entry comes with the change from no filter to one, so going from one filter to
    // another does not add it twice.
    if (filter && !chosen_)
        addButton(allTitle_, kAllEntry);
    else if (!filter && chosen_)
        removeLastButton();
    chosen_ = filter;
    setTitle(filter ? filters_[*filter].title : allTitle_);
}
