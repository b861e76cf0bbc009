#pragma once

#include "engine/punc/BasePuncUtil.h"
#include "engine/search/Hypothesis.h"
#include "engine/search/Sentence.h"

namespace trans {

/// Keeps the search from moving phrases across clause breaks, into or out of brackets and quotations, and around
/// inside a run of foreign words.
class ConstraintManager {
public:
    /// Allows everything.
    ConstraintManager() = default;
    ConstraintManager(const Sentence& sentence, const BasePuncUtil& punctuation, int distortionLimit);

    /// Whether the span may be translated next.
    bool check(const Hypothesis& hypothesis, SourceSpan span) const;

private:
    /// A stretch that is finished before anything outside it is touched.
    struct Zone {
        SourceSpan span;
        bool isMonotone = false; ///< Foreign words, rather than the inside of brackets.
        std::vector<int> walls;  ///< The clause breaks inside the brackets.
    };

    /// Answers whether the mark ends a run of foreign words.
    bool addMark(const Sentence& sentence, int position, const BasePuncUtil& punctuation, std::vector<Zone>& open);
    bool allows(const Zone& zone, const Hypothesis& hypothesis, SourceSpan span) const;

    std::vector<int> walls_;
    std::vector<Zone> zones_;
    int distortionLimit_ = -1;
};

} // namespace trans
