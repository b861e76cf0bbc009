/*
 * Copies the text character by character and adds the separator where a run of end marks stops, or
 * where a bracket or quote follows one, provided that nothing is left open. Addresses are copied
 * whole past both tests, so the "?" of a web address does not cut. The length cutter then breaks
 * what is too long and sees to the separator after the last sentence.
 */
#include "engine/split/CChSnSplitter.h"

#include "engine/split/LongSentences.h"
#include "engine/text/Addresses.h"
#include "engine/text/Characters.h"
#include "engine/text/Utf8.h"

#include <algorithm>

namespace trans {
namespace {

/// The brackets and the quotation that are open.
class tSymmetricSymbolInfo {
public:
    /// Takes note of a character, and answers whether it is a bracket or quote.
    bool set(char32_t c)
    {
        switch (c) {
        case '(': ++paren_; return true;
        // Never below zero: after the stray bracket of "1)" a later "(" must still count as open.
        case ')': paren_ = std::max(paren_ - 1, 0); return true;
        case '[': ++bracket_; return true;
        case ']': bracket_ = std::max(bracket_ - 1, 0); return true;
        case U'《': ++book_; return true;
        case U'》': book_ = std::max(book_ - 1, 0); return true;
        case '"':
        case U'“':
        case U'”': quote_ = !quote_; return true;
        default: return false;
        }
    }

    bool allClosed() const { return paren_ == 0 && bracket_ == 0 && book_ == 0 && !quote_; }

private:
    int paren_ = 0;
    int bracket_ = 0;
    int book_ = 0;
    bool quote_ = false;
};

bool endsSentence(char32_t c)
{
    return IsOneOf(c, U"!;?…。！；？");
}

} // namespace

std::string CChSnSplitter::split(std::string_view text, char separator)
{
    const std::u32string characters = DecodeUtf8(text);
    std::u32string sentences;
    tSymmetricSymbolInfo symbols;
    for (size_t i = 0; i < characters.size(); ++i) {
        if (const size_t length = AddressLength(characters, i)) {
            sentences.append(characters, i, length);
            i += length - 1;
            continue;
        }
        const char32_t c = characters[i];
        // In "好。”" the stop is an end, but the quote is still open; the closing quote then follows
        // an end mark with everything closed, and the cut falls after it. In "?!" only the "!"
        // counts.
        const bool isEnd = endsSentence(c) ? !endsSentence(At(characters, i + 1))
                                           : symbols.set(c) && endsSentence(At(characters, i - 1));
        sentences += c;
        if (isEnd && symbols.allClosed())
            sentences += separator;
    }
    return CutLongSentences(sentences, separator, kMaxSentenceLength);
}

} // namespace trans
