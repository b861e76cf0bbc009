#pragma once

#include <string>
#include <string_view>

namespace trans {

/// The characters of any bytes. What is not UTF-8 is dropped and control characters other than tab, line feed and
/// carriage return become blanks, so that one bad byte never costs the rest of a text.
std::u32string DecodeUtf8(std::string_view text);

std::string EncodeUtf8(std::u32string_view text);

} // namespace trans
