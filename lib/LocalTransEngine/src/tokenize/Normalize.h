#pragma once

#include <string>

namespace trans {

enum class Normalization {
    Common,  ///< full-width forms become ASCII, Latin letters lose their accents, odd quotes and dashes become usual
             ///< ones
    English, ///< as Common, and the remaining quotes, dashes and Chinese stops become ASCII too
    French,  ///< as Common, but accents stay and the apostrophe becomes the typographic one
};

/// The text with the variants of a character reduced to one and all white space as blanks. Nothing changes its place.
std::u32string NormalizeText(std::u32string text, Normalization normalization);

} // namespace trans
