#pragma once

#include <string_view>

// Character classes that are the same under every locale. The ASCII ones take bytes as well as characters.
namespace trans {

constexpr bool IsAsciiDigit(char32_t c)
{
    return c >= '0' && c <= '9';
}
constexpr bool IsAsciiUpper(char32_t c)
{
    return c >= 'A' && c <= 'Z';
}
constexpr bool IsAsciiLower(char32_t c)
{
    return c >= 'a' && c <= 'z';
}
constexpr bool IsAsciiLetter(char32_t c)
{
    return IsAsciiUpper(c) || IsAsciiLower(c);
}
constexpr bool IsBlank(char32_t c)
{
    return c == ' ' || c == '\t' || c == '\n' || c == '\r';
}
constexpr char ToAsciiLower(char c)
{
    return IsAsciiUpper(c) ? static_cast<char>(c + ('a' - 'A')) : c;
}
constexpr char ToAsciiUpper(char c)
{
    return IsAsciiLower(c) ? static_cast<char>(c - ('a' - 'A')) : c;
}

/// A letter of the Latin, Greek or Cyrillic alphabet: of a script that writes its words apart.
constexpr bool IsLetter(char32_t c)
{
    return IsAsciiLetter(c) || (c >= 0xC0 && c <= 0x24F && c != U'×' && c != U'÷') || (c >= 0x388 && c <= 0x481) ||
           (c >= 0x1E00 && c <= 0x1EFF);
}

constexpr bool IsLetterOrDigit(char32_t c)
{
    return IsLetter(c) || IsAsciiDigit(c);
}

/// Small letters as far as English and French have them.
constexpr bool IsSmallLetter(char32_t c)
{
    return IsAsciiLower(c) || (c >= 0xDF && c <= 0xFF && c != U'÷') || c == U'œ';
}

constexpr bool IsOneOf(char32_t c, std::u32string_view set)
{
    return set.find(c) != set.npos;
}

/// Whether two characters are drawn as one, like a letter and its accent or the pieces of an emoji.
constexpr bool AreInseparable(char32_t first, char32_t second)
{
    constexpr char32_t kJoiner = 0x200D;
    return first == kJoiner || second == kJoiner || (second >= 0x300 && second <= 0x36F) || second == 0x20E3 ||
           (second >= 0xFE00 && second <= 0xFE0F) || (second >= 0x1F3FB && second <= 0x1F3FF);
}

/// The element at a position, or 0 outside the text; a position that was counted down past 0 is outside too.
template <class Text>
constexpr typename Text::value_type At(const Text& text, size_t position)
{
    return position < text.size() ? text[position] : 0;
}

/// How many ASCII digits stand in a row from a position on.
template <class Text>
constexpr size_t CountDigits(const Text& text, size_t position)
{
    size_t count = 0;
    while (IsAsciiDigit(At(text, position + count)))
        ++count;
    return count;
}

constexpr bool IsAsciiDigits(std::string_view text)
{
    return !text.empty() && CountDigits(text, 0) == text.size();
}

} // namespace trans
