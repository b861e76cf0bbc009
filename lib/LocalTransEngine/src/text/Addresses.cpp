/*
 * Measures an address by reading the longest run of name characters, checking that it looks like a
 * name or has a scheme's "://" behind it, and extending it over port, path and query. Closing
 * marks are trimmed last, since the runs take them in.
 */
#include "engine/text/Addresses.h"

#include "engine/text/Characters.h"
#include "engine/text/Utf8.h"

#include <algorithm>

namespace trans {
namespace {

bool isAlphanumeric(char32_t c)
{
    return IsAsciiLetter(c) || IsAsciiDigit(c);
}

bool isNameCharacter(char32_t c)
{
    return isAlphanumeric(c) || IsOneOf(c, U"._-+@");
}

bool isPathCharacter(char32_t c)
{
    return isNameCharacter(c) || IsOneOf(c, U"/?#~%&=:,;!*$");
}

/// "example.com", "163.com", "a.MP3", "li@host" and "my_file", but not "p.m." or the "1.Open" of a list.
bool isName(std::u32string_view word)
{
    for (std::size_t i = 1; i + 1 < word.size(); ++i) {
        if (!isAlphanumeric(word[i - 1]) || !isAlphanumeric(word[i + 1]))
            continue;
        // The ending needs two characters, which rules out "p.m."; after a digit it must start
        // with a small letter, so "163.com" passes and "1.Open" does not.
        const bool hasEnding = IsAsciiLetter(word[i + 1]) && isAlphanumeric(At(word, i + 2)) &&
                               (IsAsciiLetter(word[i - 1]) || IsAsciiLower(word[i + 1]));
        if (IsOneOf(word[i], U"@_") || (word[i] == '.' && hasEnding))
            return true;
    }
    return false;
}

} // namespace

std::size_t AddressLength(std::u32string_view text, std::size_t position)
{
    // Only where a name starts, or a long word would be read again from each of its letters.
    const char32_t before = At(text, position - 1);
    if (!isAlphanumeric(At(text, position)) || isNameCharacter(before))
        return 0;
    text.remove_prefix(position);
    auto end = std::ranges::find_if_not(text, isNameCharacter);
    const std::u32string_view name(text.begin(), end), rest(end, text.end());
    const bool hasScheme = rest.starts_with(U"://");
    if (!hasScheme && !isName(name))
        return 0;
    // Without a scheme, a colon needs a digit behind it to belong to the address: "host.com:80",
    // but not "host.com: yes".
    const bool hasPort = rest.starts_with(':') && IsAsciiDigit(At(rest, 1));
    if (hasScheme || hasPort || IsOneOf(At(rest, 0), U"/?#"))
        end = std::find_if_not(end, text.end(), isPathCharacter);
    // The first character is a letter or digit, so trimming cannot leave nothing.
    return std::u32string_view(text.begin(), end).find_last_not_of(U".,;:!?") + 1;
}

bool IsAddress(std::string_view token)
{
    // Without one of these marks neither a name nor a scheme can be found, which saves decoding
    // ordinary words.
    if (token.find_first_of(".:@_") == token.npos)
        return false;
    const std::u32string characters = DecodeUtf8(token);
    return AddressLength(characters, 0) == characters.size();
}

} // namespace trans
