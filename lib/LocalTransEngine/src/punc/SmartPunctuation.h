#pragma once

#include "engine/LanguageType.h"

#include <string>
#include <string_view>

namespace trans {

/// Appends a guessed end mark to a tokenised, lower-case sentence that has none, since models know whole sentences
/// best. Answers whether it did: short sentences, and those that are neither Chinese nor English, get none.
bool AddEndPuncIfMissing(std::string& text, LanguageType language);

/// The translated tokens without the last one, if that is punctuation.
std::string RemoveAddedEndPunc(std::string_view text);

} // namespace trans
