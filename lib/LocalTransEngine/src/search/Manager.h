#pragma once

#include "engine/Trace.h"
#include "engine/ne/NEProcessor.h"
#include "engine/search/ConstraintManager.h"
#include "engine/search/HypothesisStack.h"
#include "engine/search/TransOptColl.h"

namespace trans {

/// The beam search over one sentence. Translations grow phrase by phrase from left to right, taking the source
/// phrases in any order that the distortion limit and the constraints allow.
class Manager {
public:
    /// The sentence has at least one token and at most SourceCoverage::capacity.
    Manager(const Sentence& sentence, ModelSet& models, DecodeStep& step, Trace& trace);
    ~Manager();

    /// The phrases of the best translation, first to last. When no way leads to the end the constraints are
    /// dropped, and as a last resort the source tokens are passed through.
    std::vector<PhraseMap> processSentence(const ConstraintManager& constraints);

private:
    std::vector<PhraseMap> search(const ConstraintManager& constraints);
    void processOneHypothesis(const Hypothesis& hypothesis, int covered, const ConstraintManager& constraints);
    void extend(const Hypothesis& hypothesis, SourceSpan span, const TransOptList& options, HypothesisStack& stack);
    float estimateFutureScore(const SourceCoverage& coverage, SourceSpan last) const;

    const Sentence& sentence_;
    ModelSet& models_;
    Trace& trace_;
    const TransOptColl options_;
    /// By the number of source words covered.
    std::vector<HypothesisStack> stacks_;
};

} // namespace trans
