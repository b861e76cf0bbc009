#pragma once

#include "engine/search/Hypothesis.h"

#include <limits>
#include <optional>

namespace trans {

/// The best hypotheses among those that cover the same number of source words.
class HypothesisStack {
public:
    /// With an n-best size it keeps the losers of recombinations, as the arcs of their winners.
    HypothesisStack(std::size_t maxSize, float beamThreshold, std::optional<std::size_t> nBestSize = {})
        : maxSize_(maxSize), beamThreshold_(beamThreshold), nBestSize_(nBestSize)
    {
    }

    /// A hypothesis with a lower total score is not admitted any more.
    float worstScore() const { return worstScore_; }

    void addPrune(const Hypothesis& hypothesis);

    /// Prunes a last time. The hypotheses, the best first, then stay where they are and may be extended.
    std::span<const Hypothesis> close();

    /// The hypotheses that lost against this one of the stack, the best first.
    std::vector<Hypothesis> arcsOf(const Hypothesis& winner) const;

private:
    void pruneToSize();
    void trimArcs();

    std::size_t maxSize_;
    float beamThreshold_;
    std::optional<std::size_t> nBestSize_;
    float worstScore_ = std::numeric_limits<float>::lowest();
    std::vector<Hypothesis> hypotheses_;
    /// Of all winners together: an arc's winner is the one hypothesis that it recombines with.
    std::vector<Hypothesis> arcs_;
};

} // namespace trans
