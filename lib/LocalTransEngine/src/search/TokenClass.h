#pragma once

#include "engine/LanguageType.h"

namespace trans {

/// What the reordering constraints know about a source token.
enum class TokenClass {
    Native,  ///< In the source language's own script, or too long to tell.
    Foreign, ///< Holds a character of another script.
    Punctuation,
    Number, ///< Holds a digit.
    EntityTag,
};

TokenClass getTokenClass(std::string_view token, LanguageType source);

} // namespace trans
