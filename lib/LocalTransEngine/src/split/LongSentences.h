#pragma once

#include <string>
#include <string_view>

namespace trans {

/// Adds separators to a text of separated sentences until none has more than `limit` characters. The search's effort
/// grows faster than the length of a sentence, so this is what keeps a text without stops affordable.
std::string CutLongSentences(std::u32string_view sentences, char separator, size_t limit);

} // namespace trans
