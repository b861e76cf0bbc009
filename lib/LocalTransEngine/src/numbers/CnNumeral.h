#pragma once

#include <optional>
#include <string>
#include <string_view>

// Reads numbers that are written in Chinese characters.
namespace trans::CnNumeral {

/// The ASCII digit for one of 零〇一二两三四五六七八九, else 0.
char digitOf(char32_t c);

/// The count of zeros that one of 十百千万亿兆 stands for, else 0.
size_t exponentOf(char32_t c);

/// A numeral in digits: 三百五 is 350, 一千万零五 is 10000005, and 二〇一四, without units, 2014. Nothing for a text
/// that is not one whole number, such as 三四百 or 第三.
std::optional<std::string> to_digits(std::u32string_view text);

} // namespace trans::CnNumeral
