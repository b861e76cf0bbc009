/*
 * Traces the best path by recursing to its beginning first and writing on the way back, so that
 * the lines come in the order of the translation.
 */
#include "engine/search/SearchTrace.h"

#include "engine/text/Words.h"

#include <charconv>

namespace trans {
namespace {

/// "next week -> 下周 (-12.5)"
std::string describe(const Hypothesis& hypothesis, const Sentence& sentence)
{
    // Enough for any float: the largest has 39 digits before the point.
    char score[64];
    char* end = std::to_chars(score, std::end(score), hypothesis.score, std::chars_format::fixed, 1).ptr;
    return JoinWords(sentence.tokens.subspan(hypothesis.span.start, hypothesis.span.length())) + " -> " +
           hypothesis.option->text + " (" + std::string(score, end) + ")";
}

} // namespace

void traceBestPath(const Hypothesis& best, const Sentence& sentence, std::span<const HypothesisStack> stacks,
                   Trace& trace)
{
    if (!best.option)
        return;
    traceBestPath(*best.previous, sentence, stacks, trace);
    trace.AddTrace("Phrase", describe(best, sentence));
    // The number of covered words is the index of the stack that holds this hypothesis and its
    // arcs.
    for (const Hypothesis& arc : stacks[best.coverage.countCovered({0, sentence.size() - 1})].arcsOf(best))
        trace.AddTrace("Arc", describe(arc, sentence));
}

} // namespace trans
