#pragma once

#include "engine/Trace.h"
#include "engine/search/HypothesisStack.h"
#include "engine/search/Sentence.h"

namespace trans {

/// Writes the way to the best hypothesis into the trace: a "Phrase" for each step, with the score so far, and an "Arc"
/// for each other way to the same point that its stack has kept.
void traceBestPath(const Hypothesis& best, const Sentence& sentence, std::span<const HypothesisStack> stacks,
                   Trace& trace);

} // namespace trans
