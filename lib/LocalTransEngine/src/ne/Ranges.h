#pragma once

#include "engine/ne/Word.h"

namespace trans::NE {

/// How a language writes "three to five million".
struct RangeWords {
    /// How many words after the one at `lower` lead on to the upper end of a range; 0 if they do not.
    size_t (*linkLength)(std::span<const Word> words, size_t lower);
    /// The zeros of a token such as "million"; 0 for any other.
    size_t (*exponentOf)(std::string_view token);
};

/// Gives the lower end of a range the scale that is said only after the upper end. Another language groups its digits
/// differently, so the scale cannot stay shared there.
void ShareScales(std::vector<Word>& words, const RangeWords& language);

} // namespace trans::NE
