#include "engine/tokenize/Chunks.h"

#include "engine/text/Addresses.h"
#include "engine/text/Characters.h"
#include "engine/text/Utf8.h"
#include "engine/text/Words.h"

namespace trans {

std::string WriteChunks(std::u32string_view text, const std::vector<bool>& breaks)
{
    std::u32string result;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == ' ')
            continue;
        if (!result.empty() && (text[i - 1] == ' ' || (breaks[i] && !AreInseparable(text[i - 1], text[i]))))
            result += ' ';
        result += text[i];
    }
    return EncodeUtf8(result);
}

void KeepAddressesWhole(std::u32string_view text, std::vector<bool>& breaks)
{
    for (size_t i = 0; i < text.size(); ++i) {
        if (const size_t length = AddressLength(text, i)) {
            std::fill_n(breaks.begin() + i + 1, length - 1, false);
            i += length - 1;
        }
    }
}

std::string JoinChunks(std::string_view tokens, bool (*keepsBlank)(char32_t, char32_t))
{
    std::u32string result;
    for (const std::string_view word : SplitWords(tokens)) {
        const std::u32string token = DecodeUtf8(word);
        if (!result.empty() && !token.empty() && keepsBlank(result.back(), token.front()))
            result += ' ';
        result += token;
    }
    return EncodeUtf8(result);
}

bool IsThousandsComma(std::u32string_view text, size_t position)
{
    if (text[position] != ',' || CountDigits(text, position + 1) != 3)
        return false;
    size_t before = 0;
    while (IsAsciiDigit(At(text, position - 1 - before)))
        ++before;
    return before >= 1 && before <= 3;
}

} // namespace trans
