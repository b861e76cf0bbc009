/*
 * Classifies a token by its characters, with the first match deciding. The order matters: in
 * Chinese text a number would otherwise count as foreign, since digits are not ideographs.
 */
#include "engine/search/TokenClass.h"

#include "engine/ne/NEInfo.h"
#include "engine/text/Utf8.h"

#include <algorithm>
#include <span>

namespace trans {
namespace {

// Both ends are included.
struct Range {
    char32_t first;
    char32_t last;
};

constexpr Range kPunctuation[] = {{0x20, 0x2F},     {0x3A, 0x40},     {0x5B, 0x60},    {0x7B, 0x7E},
                                  {0x2000, 0x2FFF}, {0x3000, 0x303F}, {0xFE50, 0xFE6F}};
constexpr Range kDigits[] = {{'0', '9'}, {0xFF10, 0xFF19}};
constexpr Range kIdeographs[] = {{0x3400, 0x4DBF}, {0x4E00, 0x9FFF}, {0xF900, 0xFAFF}};
constexpr Range kLatin[] = {{0, 0xFF}, {0xFF00, 0xFFFF}};
constexpr std::size_t kLongestToken = 31;

auto isIn(std::span<const Range> ranges)
{
    return [ranges](char32_t c) {
        return std::ranges::any_of(ranges, [c](Range range) { return c >= range.first && c <= range.last; });
    };
}

bool isNETag(std::string_view token)
{
    // The whole token must equal a tag's name.
    return std::ranges::count(NE::NETagList, token, NE::NETagName) > 0;
}

// One character outside the script is enough. In English text "café" is not foreign, as é lies
// below 0xFF. For other source languages nothing is.
bool hasForeignChar(std::u32string_view token, LanguageType source)
{
    return (source == LanguageType::Chinese && !std::ranges::all_of(token, isIn(kIdeographs))) ||
           (source == LanguageType::English && !std::ranges::all_of(token, isIn(kLatin)));
}

} // namespace

TokenClass getTokenClass(std::string_view token, LanguageType source)
{
    if (isNETag(token))
        return TokenClass::EntityTag;
    const std::u32string characters = DecodeUtf8(token);
    // Longer tokens are Native whatever they contain, even 40 digits.
    if (characters.size() > kLongestToken)
        return TokenClass::Native;
    // This also holds for a token without characters.
    if (std::ranges::all_of(characters, isIn(kPunctuation)))
        return TokenClass::Punctuation;
    // One digit is enough, so "mp3" is a Number.
    if (std::ranges::any_of(characters, isIn(kDigits)))
        return TokenClass::Number;
    return hasForeignChar(characters, source) ? TokenClass::Foreign : TokenClass::Native;
}

} // namespace trans
