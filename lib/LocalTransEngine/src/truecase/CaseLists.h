#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace trans {

/// The spellings with capitals that a language prescribes for single words and for phrases.
class CaseLists {
public:
    using LowerCase = std::string (*)(std::string_view);

    /// Reads "<language>Word.dic" and "<language>BiWord.dic", one spelling a line. The first spelling of a word wins.
    bool load(const std::filesystem::path& folder, const std::string& language, LowerCase lowerCase);

    /// Give a word its listed spelling, and answer whether it has one.
    bool applyWordList(std::string& word) const;
    bool applyPhraseList(std::string& word) const;

    /// The words of the text with the listed phrases spelt as listed. Of two that overlap, the first in the alphabet
    /// wins.
    std::vector<std::string> casePhrases(std::string_view text) const;

private:
    using Spellings = std::unordered_map<std::string, std::string>;

    Spellings words_;
    Spellings phrases_;
    size_t longestPhrase_ = 0; ///< in bytes
};

} // namespace trans
