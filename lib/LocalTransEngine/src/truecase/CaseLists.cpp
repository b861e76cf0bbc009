#include "engine/truecase/CaseLists.h"

#include "engine/text/Words.h"

#include <algorithm>
#include <iostream>
#include <span>

namespace trans {
namespace {

bool respell(std::string& word, const std::unordered_map<std::string, std::string>& spellings)
{
    const auto found = spellings.find(word);
    if (found != spellings.end())
        word = found->second;
    return found != spellings.end();
}

} // namespace

bool CaseLists::load(const std::filesystem::path& folder, const std::string& language, LowerCase lowerCase)
{
    const auto read = [&](const std::string& name, Spellings& spellings) {
        const std::filesystem::path path = folder / (name + ".dic");
        auto lines = ReadWordList(path);
        if (!lines) {
            std::cerr << "Can't load " << name << "File " << path.string() << '\n';
            return false;
        }
        spellings.reserve(lines->size());
        for (std::string& line : *lines)
            spellings.try_emplace(lowerCase(line), std::move(line));
        return true;
    };
    if (!read(language + "Word", words_) || !read(language + "BiWord", phrases_))
        return false;
    for (const auto& [key, spelling] : phrases_)
        longestPhrase_ = std::max(longestPhrase_, key.size());
    return true;
}

bool CaseLists::applyWordList(std::string& word) const
{
    return respell(word, words_);
}

bool CaseLists::applyPhraseList(std::string& word) const
{
    return respell(word, phrases_);
}

std::vector<std::string> CaseLists::casePhrases(std::string_view text) const
{
    struct Match {
        std::string_view key;
        size_t start;
        std::string_view spelling;
    };

    const std::vector<std::string_view> tokens = SplitWords(text);
    std::vector<Match> matches;
    for (size_t start = 0; start < tokens.size(); ++start) {
        std::string phrase;
        for (size_t end = start; end < tokens.size() && phrase.size() < longestPhrase_; ++end) {
            AppendWord(phrase, tokens[end]);
            if (const auto found = phrases_.find(phrase); found != phrases_.end())
                matches.push_back({found->first, start, found->second});
        }
    }
    std::ranges::stable_sort(matches, {}, &Match::key);

    std::vector<std::string> words(tokens.begin(), tokens.end());
    for (const Match& match : matches) {
        const std::vector<std::string_view> cased = SplitWords(match.spelling);
        const auto place = std::span(words).subspan(match.start);
        if (cased.size() <= place.size() && JoinWords(place.first(cased.size())) == match.key)
            std::ranges::copy(cased, place.begin());
    }
    return words;
}

} // namespace trans
