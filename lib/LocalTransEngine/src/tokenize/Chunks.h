#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace trans {

/// The tokens of a normalised text, one blank apart. A token starts after a blank and wherever `breaks` is set, but
/// never inside what is drawn as one character.
std::string WriteChunks(std::u32string_view text, const std::vector<bool>& breaks);

/// Makes one token of every address, whatever breaks were set inside it.
void KeepAddressesWhole(std::u32string_view text, std::vector<bool>& breaks);

/// The tokens of a text joined, with a blank only where `keepsBlank(last character, next character)` says so.
std::string JoinChunks(std::string_view tokens, bool (*keepsBlank)(char32_t, char32_t));

/// Whether the character at a position is a comma between groups of digits, as in "1,234,567".
bool IsThousandsComma(std::u32string_view text, size_t position);

} // namespace trans
