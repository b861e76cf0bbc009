/*
 * Works out from the typed form of each token whether it is capitalised, whether the vocabulary
 * lists it in that form, and whether it must be a name. The sentence as a whole is judged first: a
 * lone word or a headline returns default entries. Tokens must not be empty, since their first
 * character is read unchecked.
 */
#include "engine/search/Capitals.h"

#include "engine/text/Characters.h"

#include <algorithm>

namespace trans {
namespace {

/// Without a small word, more capitals than a person's name has make a headline.
constexpr std::ptrdiff_t kLongestName = 2;

bool opensSentence(std::string_view token)
{
    // Compares single bytes, so only these ASCII marks count.
    return token.size() == 1 && IsOneOf(token[0], U"\"'(:.?!-");
}

} // namespace

std::vector<Capital> findCapitals(std::span<const std::string_view> typed, const Vocabulary& source)
{
    std::vector<Capital> capitals(typed.size());
    const auto isCapitalized = [](std::string_view token) { return IsAsciiUpper(token[0]); };
    const bool hasSmallWord = std::ranges::any_of(typed, [](std::string_view token) { return IsAsciiLower(token[0]); });
    // Three capitalised tokens without a small one are a headline; two are still examined.
    if (typed.size() == 1 || (!hasSmallWord && std::ranges::count_if(typed, isCapitalized) > kLongestName))
        return capitals;

    for (std::size_t i = 0; i < typed.size(); ++i) {
        if (!isCapitalized(typed[i]))
            continue;
        // The lookup keeps the capital, so an entry in lower case alone does not make a name.
        // Without a small word in the sentence, the token before must be a listed name too;
        // entries are filled from left to right for that.
        Capital& capital = capitals[i] = {.isCapitalized = true, .name = source.getIndex(typed[i])};
        // "Bill Gates", but not "Good Job".
        capital.isSurelyName = capital.name != kInvalidLabelId && i > 0 && !opensSentence(typed[i - 1]) &&
                               (hasSmallWord || capitals[i - 1].name != kInvalidLabelId);
    }
    return capitals;
}

} // namespace trans
