#include "engine/truecase/EnglishTrueCase.h"

#include "engine/text/Addresses.h"
#include "engine/text/Characters.h"
#include "engine/text/Words.h"
#include "engine/truecase/CaseRules.h"

#include <algorithm>

namespace trans {
namespace {

constexpr std::string_view kTitles[] = {"dr.", "miss.", "mr", "mr.", "mrs", "mrs.", "ms.", "prof."};
constexpr std::string_view kMonths[] = {"january", "jan.",    "february", "feb.",     "mar.",   "april",    "apr.",
                                        "june",    "jun.",    "july",     "jul.",     "august", "aug.",     "september",
                                        "sept.",   "october", "oct.",     "november", "nov.",   "december", "dec."};

bool isTitle(std::string_view word)
{
    return std::ranges::count(kTitles, word) > 0;
}

bool isMonth(std::string_view prev, std::string_view word, std::string_view next)
{
    // These two are verbs as well.
    if (word == "may" || word == "march")
        return prev == "in" || prev == "on" || IsAsciiDigit(At(prev, 0)) || IsAsciiDigit(At(next, 0));
    return std::ranges::count(kMonths, word) > 0;
}

void capitalize(std::string& word, size_t index = 0)
{
    word[index] = ToAsciiUpper(word[index]);
}

/// "iPhone" has its capital already, and is spelt so wherever it stands. "anti-American" has one only behind the
/// hyphen.
void capitalizeFirst(std::string& word)
{
    if (std::ranges::none_of(std::string_view(word).substr(0, word.find('-')), IsAsciiUpper))
        capitalize(word);
}

} // namespace

bool EnglishTrueCase::init(const std::filesystem::path& folder)
{
    return lists_.load(folder, "eng", LowerCaseAscii);
}

std::string EnglishTrueCase::process(std::string_view text) const
{
    std::vector<std::string> words = lists_.casePhrases(text);
    for (size_t i = 0; i < words.size(); ++i)
        case_word(i > 0 ? words[i - 1] : "", words[i], i + 1 < words.size() ? words[i + 1] : "");
    if (words.size() > 1 && words[0] == "\"" && !IsAddress(words[1]))
        capitalizeFirst(words[1]);
    return JoinWords(words);
}

void EnglishTrueCase::case_word(std::string_view prev, std::string& word, std::string_view next) const
{
    if (IsAddress(word))
        return;
    if (!lists_.applyWordList(word) && (isTitle(word) || isMonth(prev, word, next)))
        capitalize(word);
    ApplyAcronymRule(word);
    if (word.size() >= 5 && word.starts_with("mc")) {
        capitalize(word);
        capitalize(word, 2);
    } else if (isTitle(LowerCaseAscii(prev))) {
        capitalize(word);
    }
    lists_.applyPhraseList(word);
    if (StartsSentence(prev, word, next))
        capitalizeFirst(word);
}

} // namespace trans
