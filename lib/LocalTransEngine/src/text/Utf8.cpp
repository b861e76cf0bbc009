/*
 * Decodes one sequence at a time and encodes with the inverse arithmetic. A malformed sequence is
 * reported as length 0, and the loop then moves on by a single byte, so it comes to an end on any
 * input. The encoder checks nothing and relies on getting valid characters.
 */
#include "engine/text/Utf8.h"

namespace trans {
namespace {

struct Decoded {
    char32_t character = 0;
    size_t length = 0; ///< 0 for a malformed sequence
};

Decoded decodeFirst(std::string_view text)
{
    const auto lead = static_cast<unsigned char>(text[0]);
    if (lead < 0x80)
        return {lead, 1};
    const size_t length = lead < 0xC0 ? 0 : lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : lead < 0xF8 ? 4 : 0;
    if (length == 0 || length > text.size())
        return {};
    // For "é", bytes C3 A9, the mask is 1F: C3 leaves 3, and 3 << 6 | 29 makes E9.
    char32_t character = lead & (0x7F >> length);
    for (size_t i = 1; i < length; ++i) {
        if ((text[i] & 0xC0) != 0x80)
            return {};
        character = character << 6 | (text[i] & 0x3F);
    }
    // The least character for each length. A smaller one spelled with more bytes, such as C0 80
    // for 0, is malformed.
    constexpr char32_t kSmallest[] = {0, 0, 0x80, 0x800, 0x10000};
    if (character < kSmallest[length] || character > 0x10FFFF || (character >= 0xD800 && character <= 0xDFFF))
        return {};
    return {character, length};
}

bool isForbiddenControl(char32_t c)
{
    return (c < 0x20 && c != '\t' && c != '\n' && c != '\r') || (c >= 0x7F && c < 0xA0);
}

} // namespace

std::u32string DecodeUtf8(std::string_view text)
{
    std::u32string result;
    result.reserve(text.size());
    while (!text.empty()) {
        const auto [character, length] = decodeFirst(text);
        if (length > 0)
            result += isForbiddenControl(character) ? U' ' : character;
        // Dropping one byte, not the announced length, keeps a good character that starts inside a
        // broken sequence.
        text.remove_prefix(length > 0 ? length : 1);
    }
    return result;
}

std::string EncodeUtf8(std::u32string_view text)
{
    std::string result;
    result.reserve(text.size());
    for (const char32_t c : text) {
        const int following = c < 0x80 ? 0 : c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
        constexpr char32_t kLeads[] = {0, 0xC0, 0xE0, 0xF0};
        // E9 gives C0 | 3 and then 80 | 29, the bytes C3 A9 again.
        result += static_cast<char>(kLeads[following] | c >> 6 * following);
        for (int i = following - 1; i >= 0; --i)
            result += static_cast<char>(0x80 | (c >> 6 * i & 0x3F));
    }
    return result;
}

} // namespace trans
