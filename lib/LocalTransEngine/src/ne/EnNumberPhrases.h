#pragma once

#include "engine/ne/EnNumLexicon.h"

namespace trans::NE {

/// Reads the phrase that starts with a cardinal word, an article, "half" or "quarter": "two hundred and five", "five
/// five five one", "twenty first", "two thirds", "one in ten", "five per cent", "three point one four", "two and a
/// half", "nineteen ninety", "half a million".
StepResult ParseNumberWords(Lookahead<NumberType> tokens);

} // namespace trans::NE
