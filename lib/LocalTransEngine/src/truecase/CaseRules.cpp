#include "engine/truecase/CaseRules.h"

#include "engine/text/Characters.h"
#include "engine/text/Utf8.h"

#include <algorithm>

namespace trans {
namespace {

constexpr std::u32string_view kSmallLetters = U"abcdefghijklmnopqrstuvwxyzàâçèéêëîïôùûœ";
constexpr std::u32string_view kCapitals = U"ABCDEFGHIJKLMNOPQRSTUVWXYZÀÂÇÈÉÊËÎÏÔÙÛŒ";
static_assert(kSmallLetters.size() == kCapitals.size());

char32_t mapped(char32_t c, std::u32string_view from, std::u32string_view to)
{
    const size_t index = from.find(c);
    return index == from.npos ? c : to[index];
}

bool isDottedLetters(std::string_view word)
{
    for (size_t i = 0; i < word.size(); ++i) {
        if (i % 2 == 0 ? !IsAsciiLetter(word[i]) : word[i] != '.')
            return false;
    }
    return true;
}

} // namespace

std::string LowerCaseFrench(std::string_view text)
{
    std::u32string characters = DecodeUtf8(text);
    for (char32_t& c : characters)
        c = mapped(c, kCapitals, kSmallLetters);
    return EncodeUtf8(characters);
}

void CapitalizeFrench(std::string& word)
{
    std::u32string characters = DecodeUtf8(word);
    if (!characters.empty())
        characters[0] = mapped(characters[0], kSmallLetters, kCapitals);
    word = EncodeUtf8(characters);
}

void ApplyAcronymRule(std::string& word)
{
    const bool isAcronym = (word.size() >= 3 && word.find_first_not_of("bcdfghjklmnpqrstvwxz") == word.npos) ||
                           (word.size() >= 5 ? isDottedLetters(word) : word.starts_with("mc"));
    if (isAcronym)
        std::ranges::transform(word, word.begin(), ToAsciiUpper);
}

bool StartsSentence(std::string_view prev, std::string_view word, std::string_view next)
{
    const bool isAddress = word.starts_with("www.") || word.find("://") != word.npos || word.find('@') != word.npos;
    return !isAddress && (prev.empty() ? !next.empty() : prev == "." || prev == "?" || prev == "!");
}

} // namespace trans
