#pragma once

#include "engine/model/LanguageModel.h"
#include "engine/search/SourceCoverage.h"
#include "engine/search/TransOpt.h"

namespace trans {

/// The beginning of a translation: an earlier hypothesis and one more phrase. The initial one has neither.
struct Hypothesis {
    const Hypothesis* previous = nullptr;
    const TransOpt* option = nullptr;
    SourceSpan span;
    SourceCoverage coverage;
    LanguageModel::State state = {};
    float score = 0;      ///< Of what is translated.
    float totalScore = 0; ///< That, and an estimate for the rest.

    /// Whether no later step can tell the two apart, so that only the better needs to go on.
    bool recombinesWith(const Hypothesis& other) const
    {
        return state.known == other.state.known && span == other.span && coverage == other.coverage;
    }
};

} // namespace trans
