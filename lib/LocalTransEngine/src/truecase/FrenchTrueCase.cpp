#include "engine/truecase/FrenchTrueCase.h"

#include "engine/text/Words.h"
#include "engine/truecase/CaseRules.h"

#include <algorithm>

namespace trans {
namespace {

bool isTitle(std::string_view word)
{
    constexpr std::string_view kTitles[] = {"dr", "mme", "mlle", "m.", "mgr"};
    return std::ranges::count(kTitles, word) > 0;
}

} // namespace

bool FrenchTrueCase::init(const std::filesystem::path& folder)
{
    return lists_.load(folder, "fr", LowerCaseFrench);
}

std::string FrenchTrueCase::process(std::string_view text) const
{
    std::vector<std::string> words = lists_.casePhrases(text);
    for (size_t i = 0; i < words.size(); ++i)
        case_word(i > 0 ? words[i - 1] : "", words[i], i + 1 < words.size() ? words[i + 1] : "");
    if (words.size() > 1 && words[0] == "«")
        CapitalizeFrench(words[1]);
    return JoinWords(words);
}

void FrenchTrueCase::case_word(std::string_view prev, std::string& word, std::string_view next) const
{
    if (!lists_.applyWordList(word) && isTitle(word))
        CapitalizeFrench(word);
    ApplyAcronymRule(word);
    if (isTitle(LowerCaseFrench(prev)) || StartsSentence(prev, word, next))
        CapitalizeFrench(word);

    // A name after an elided word: "l’Élysée".
    constexpr std::string_view kApostrophe = "’";
    if (const size_t found = word.find(kApostrophe); found != word.npos && found > 0) {
        const size_t nameStart = found + kApostrophe.size();
        std::string name = word.substr(nameStart);
        if (lists_.applyWordList(name))
            word.replace(nameStart, word.npos, name);
    }
}

} // namespace trans
