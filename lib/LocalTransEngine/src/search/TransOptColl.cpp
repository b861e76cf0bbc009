/*
 * Fills a table of spans, each holding its options and the better of two scores: that of its first
 * option taken as one phrase, or the best sum over all cuts into a first phrase and a rest.
 */
#include "engine/search/TransOptColl.h"

#include <limits>

namespace trans {

TransOptColl::TransOptColl(const Sentence& sentence, DecodeStep& step, int maxPhraseLength)
    : size_(sentence.size()), cells_(static_cast<std::size_t>(size_ * size_))
{
    // From the back, so that whatever can follow a span's first phrase is known already.
    for (int start = size_ - 1; start >= 0; --start) {
        // Ends must rise, since a cut of {0,2} after word 0 reads {0,0} from this same row.
        for (int end = start; end < size_; ++end) {
            Cell& whole = cells_[start * size_ + end];
            if (end - start < maxPhraseLength)
                whole.options = step.getOptions(sentence, {start, end});
            // Minus infinity loses to any cut that can be translated, and stays if there is none.
            whole.futureScore =
                whole.options ? whole.options->front().futureScore : -std::numeric_limits<float>::infinity();
            for (int split = start; split < end && split - start < maxPhraseLength; ++split)
                whole.futureScore =
                    std::max(whole.futureScore, futureScore({start, split}) + futureScore({split + 1, end}));
        }
    }
}

} // namespace trans
