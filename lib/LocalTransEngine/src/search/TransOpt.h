#pragma once

#include "engine/model/Format.h"

#include <array>
#include <string>
#include <vector>

namespace trans {

/// One way to translate a source phrase. All scores are weighted.
struct TransOpt {
    std::string text;           ///< The target words, one blank apart.
    std::vector<LabelId> words; ///< The same for the language model.
    bool isUnknown = false;     ///< It passes a source word through for want of a translation.

    /// What it scores wherever it stands: translation scores, word, phrase and unknown-word penalties.
    float score = 0;
    /// That, and the language model's score of the words without what comes before them.
    float futureScore = 0;
    /// The orientation scores, in the order of the reordering scheme.
    std::array<float, 6> reordering = {};
};

/// The options of one source phrase, the most promising first.
using TransOptList = std::vector<TransOpt>;

} // namespace trans
