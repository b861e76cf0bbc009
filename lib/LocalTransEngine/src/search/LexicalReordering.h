#pragma once

#include "engine/config/Settings.h"
#include "engine/search/Hypothesis.h"

namespace trans {

/// The weighted score for placing an option's span right after a hypothesis; 0 when the table has no such scores.
float lexicalReorderingScore(const ReorderingScheme& scheme, const Hypothesis& previous, const TransOpt& option,
                             SourceSpan span);

} // namespace trans
