#pragma once

#include "engine/search/DecodeStep.h"

namespace trans {

/// The translation options of every span of one sentence, and what each span can be expected to score.
class TransOptColl {
public:
    TransOptColl(const Sentence& sentence, DecodeStep& step, int maxPhraseLength);

    /// Null when the span has none or is too long.
    const TransOptList* getTransOptList(SourceSpan span) const { return cell(span).options.get(); }

    /// The best score of any way to cut the span into phrases and translate them, context aside.
    float futureScore(SourceSpan span) const { return cell(span).futureScore; }

private:
    struct Cell {
        std::shared_ptr<const TransOptList> options;
        float futureScore = 0;
    };

    const Cell& cell(SourceSpan span) const { return cells_[span.start * size_ + span.end]; }

    int size_;
    std::vector<Cell> cells_;
};

} // namespace trans
