/*
 * Holds down the number of hypotheses in a stack by a beam below the best score, by recombination
 * and by a maximum size. addPrune lets the list grow to twice the size before it sorts and cuts,
 * and close makes the last cut. Nothing may be added after that, because later hypotheses point at
 * the elements it returns.
 */
#include "engine/search/HypothesisStack.h"

#include <algorithm>

namespace trans {

void HypothesisStack::addPrune(const Hypothesis& hypothesis)
{
    // Written as a negation so that a NaN score is turned away too.
    if (!(hypothesis.totalScore >= worstScore_))
        return;
    // The threshold is added, so with -5 a best score of -10 raises the limit to -15.
    worstScore_ = std::max(worstScore_, hypothesis.totalScore + beamThreshold_);
    const auto twin =
        std::ranges::find_if(hypotheses_, [&](const Hypothesis& other) { return other.recombinesWith(hypothesis); });
    // The loser has to be saved before the twin is overwritten below.
    if (nBestSize_ && twin != hypotheses_.end())
        arcs_.push_back(hypothesis.totalScore > twin->totalScore ? *twin : hypothesis);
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
    if (nBestSize_)
        trimArcs();
    return hypotheses_;
}

std::vector<Hypothesis> HypothesisStack::arcsOf(const Hypothesis& winner) const
{
    std::vector<Hypothesis> arcs;
    std::ranges::copy_if(arcs_, std::back_inserter(arcs),
                         [&](const Hypothesis& arc) { return arc.recombinesWith(winner); });
    std::ranges::stable_sort(arcs, std::greater(), &Hypothesis::totalScore);
    return arcs;
}

void HypothesisStack::trimArcs()
{
    constexpr double kSlack = 5;
    std::vector<Hypothesis> kept;
    for (const Hypothesis& winner : hypotheses_) {
        std::vector<Hypothesis> arcs = arcsOf(winner);
        // With an n-best size of 10, 50 arcs all stay, but 51 are cut to 10.
        if (static_cast<double>(arcs.size()) > kSlack * static_cast<double>(*nBestSize_))
            arcs.resize(*nBestSize_);
        kept.insert(kept.end(), arcs.begin(), arcs.end());
    }
    arcs_ = std::move(kept);
}

void HypothesisStack::pruneToSize()
{
    std::ranges::stable_sort(hypotheses_, std::greater(), &Hypothesis::totalScore);
    // Ties are cut as well: kept, they could multiply from stack to stack.
    while (!hypotheses_.empty() && (hypotheses_.size() > maxSize_ || hypotheses_.back().totalScore < worstScore_)) {
        // Arcs go with their winner, which must still be in the list to be compared.
        std::erase_if(arcs_, [&](const Hypothesis& arc) { return arc.recombinesWith(hypotheses_.back()); });
        hypotheses_.pop_back();
    }
    if (hypotheses_.size() == maxSize_)
        worstScore_ = hypotheses_.back().totalScore;
}

} // namespace trans
