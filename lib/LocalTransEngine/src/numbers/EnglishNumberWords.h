#pragma once

#include <array>
#include <string>
#include <string_view>

namespace trans {

/// The words for a thousand and its powers.
inline constexpr std::array<std::string_view, 6> kEnglishScales = {"thousand", "million",     "billion",
                                                                   "trillion", "quadrillion", "quintillion"};

/// "zero" to "ninety-nine".
std::string EnglishCardinal(int number);

/// Number words with the last one as an ordinal: "one hundred and twenty-first".
std::string ToOrdinalWords(std::string words);

} // namespace trans
