/*
 * Collects options and cuts them by future score only now and then, so the list taken may be
 * unsorted and longer than the size.
 */
#include "engine/search/PartTransOptColl.h"

#include <algorithm>

namespace trans {

void keepBest(TransOptList& options, std::size_t limit)
{
    std::ranges::stable_sort(options, std::greater(), &TransOpt::futureScore);
    if (limit != 0 && options.size() > limit)
        options.resize(limit);
}

void PartTransOptColl::add(TransOptList options)
{
    options_.reserve(options_.size() + options.size());
    for (TransOpt& option : options) {
        if (option.futureScore < worstScore_)
            continue;
        options_.push_back(std::move(option));
        // With a size of 20 the 41st option triggers the cut. The subtraction avoids overflow from
        // doubling a huge size.
        if (options_.size() > maxSize_ && options_.size() - maxSize_ > maxSize_) {
            keepBest(options_, maxSize_);
            worstScore_ = options_.back().futureScore;
        }
    }
}

} // namespace trans
