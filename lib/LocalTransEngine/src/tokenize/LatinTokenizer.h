#pragma once

#include "engine/LanguageType.h"

#include <string>
#include <string_view>
#include <vector>

namespace trans {

/// Finds where the tokens of one English or French sentence start.
class LatinTokenizer {
public:
    static std::string tokenize(std::string_view sentence, LanguageType language);

private:
    LatinTokenizer(std::string_view sentence, LanguageType language);

    void markSymbols();

    // Each of these decides about the character at `i` and returns the position to go on from.
    size_t markByContext(size_t i);
    size_t markDots(size_t i);
    size_t markPeriod(size_t i);
    size_t markApostrophe(size_t i);
    size_t markHyphen(size_t i);
    size_t markSlash(size_t i);
    size_t markColon(size_t i);
    size_t splitOffUnless(bool staysInside, size_t i);
    size_t joinAddress(size_t start, size_t i);

    bool isBetweenDigits(size_t i) const;
    std::u32string_view wordBefore(size_t i) const;
    char32_t at(size_t i) const;

    bool french_;
    std::u32string text_;
    std::vector<bool> breaks_; ///< one more than the text has characters
};

} // namespace trans
