/*
 * Scores the step from one phrase to the next by adding a backward score from the new option and a
 * forward score from the option before it.
 */
#include "engine/search/LexicalReordering.h"

namespace trans {
namespace {

/// Which of a direction's three scores counts. The first is always that for going straight on.
std::size_t orientation(ReorderingScheme::Kind kind, SourceSpan previous, SourceSpan current, bool forward)
{
    if (previous.end + 1 == current.start)
        return 0;
    if (kind == ReorderingScheme::Kind::MonotoneSwapDiscontinuous)
        return current.end + 1 == previous.start ? 1 : 2;
    const bool jumpsRight = previous.end + 1 < current.start;
    // From span 0-1 to 4-5 the jump goes right: index 1 backward, 2 forward. A jump to the left
    // gives the reverse.
    return jumpsRight != forward ? 1 : 2;
}

} // namespace

float lexicalReorderingScore(const ReorderingScheme& scheme, const Hypothesis& previous, const TransOpt& option,
                             SourceSpan span)
{
    float score = 0;
    if (scheme.backward)
        score += option.reordering[orientation(scheme.kind, previous.span, span, false)];
    // The initial hypothesis has no option, hence no forward score.
    if (scheme.forward && previous.option) {
        const std::size_t first = scheme.backward ? 3 : 0;
        score += previous.option->reordering[first + orientation(scheme.kind, previous.span, span, true)];
    }
    return score;
}

} // namespace trans
