#pragma once

#include "engine/ne/EnNumLexicon.h"

#include <optional>

namespace trans::NE {

/// Two numbers in a row leave their units unsaid: "ten fifty" is a time, a price, a room or ten banknotes. Unless the
/// sentence shows the pair at `start` to be a time or a year, it is kept as it is written: a guess would falsify it.
std::optional<StepResult> ParseUnclearPair(const std::vector<EnToken>& sentence, size_t start);

} // namespace trans::NE
