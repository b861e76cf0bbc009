#pragma once

#include "engine/search/Hypothesis.h"

#include <limits>

namespace trans {

/// The best hypotheses among those that cover the same number of source words.
class HypothesisStack {
public:
    HypothesisStack(std::size_t maxSize, float beamThreshold) : maxSize_(maxSize), beamThreshold_(beamThreshold) {}

    /// A hypothesis with a lower total score is not admitted any more.
    float worstScore() const { return worstScore_; }

    void addPrune(const Hypothesis& hypothesis);

    /// Prunes a last time. The hypotheses, the best first, then stay where they are and may be extended.
    std::span<const Hypothesis> close();

private:
    void pruneToSize();

    std::size_t maxSize_;
    float beamThreshold_;
    float worstScore_ = std::numeric_limits<float>::lowest();
    std::vector<Hypothesis> hypotheses_;
};

} // namespace trans
