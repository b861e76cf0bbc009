#include "engine/tokenize/CCommonTokenize.h"

#include "engine/text/Characters.h"
#include "engine/text/Utf8.h"
#include "engine/tokenize/Chunks.h"
#include "engine/tokenize/Normalize.h"

namespace trans {

std::string CCommonTokenize::postprecess(std::string_view sentence)
{
    const std::u32string typed = DecodeUtf8(sentence);
    const std::u32string text = NormalizeText(typed, Normalization::Common);
    std::vector<bool> breaks(text.size(), true);
    for (size_t i = 1; i < text.size(); ++i) {
        const char32_t before = text[i - 1];
        if ((IsAsciiDigit(before) && IsAsciiDigit(text[i])) ||
            ((IsAsciiLetter(before) || before == '@') && IsAsciiLetter(text[i])))
            breaks[i] = false;
        // Only as typed can the comma of "100,200" be told from that of the list "100，200".
        if (IsThousandsComma(typed, i))
            breaks[i] = breaks[i + 1] = false;
    }
    // As typed too: the "？" and "，" after an address are no part of it.
    KeepAddressesWhole(typed, breaks);
    return WriteChunks(text, breaks);
}

std::string CCommonTokenize::detokenize(std::string_view tokens)
{
    return JoinChunks(tokens, [](char32_t last, char32_t next) {
        const auto isLatin = [](char32_t c) { return (c <= '~' || IsLetter(c)) && !IsOneOf(c, U"()[],;:"); };
        return isLatin(last) && isLatin(next);
    });
}

} // namespace trans
