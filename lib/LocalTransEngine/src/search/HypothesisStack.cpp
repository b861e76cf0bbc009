#include "engine/search/HypothesisStack.h"

#include <algorithm>

namespace trans {

void HypothesisStack::addPrune(const Hypothesis& hypothesis)
{
    if (!(hypothesis.totalScore >= worstScore_))
        return;
    worstScore_ = std::max(worstScore_, hypothesis.totalScore + beamThreshold_);
    const auto twin =
        std::ranges::find_if(hypotheses_, [&](const Hypothesis& other) { return other.recombinesWith(hypothesis); });
    if (twin == hypotheses_.end())
        hypotheses_.push_back(hypothesis);
    else if (hypothesis.totalScore > twin->totalScore)
        *twin = hypothesis;
    if (hypotheses_.size() >= 2 * maxSize_)
        pruneToSize();
}

std::span<const Hypothesis> HypothesisStack::close()
{
    pruneToSize();
    return hypotheses_;
}

void HypothesisStack::pruneToSize()
{
    std::ranges::stable_sort(hypotheses_, std::greater(), &Hypothesis::totalScore);
    // Ties are cut as well: kept, they could multiply from stack to stack.
    while (!hypotheses_.empty() && (hypotheses_.size() > maxSize_ || hypotheses_.back().totalScore < worstScore_))
        hypotheses_.pop_back();
    if (hypotheses_.size() == maxSize_)
        worstScore_ = hypotheses_.back().totalScore;
}

} // namespace trans
