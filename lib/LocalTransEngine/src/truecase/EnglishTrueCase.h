#pragma once

#include "engine/truecase/CaseLists.h"

namespace trans {

/// Gives the decoder's lower-case English its capitals.
class EnglishTrueCase {
public:
    /// Reads "engWord.dic" and "engBiWord.dic" from the folder.
    bool init(const std::filesystem::path& folder);

    /// Takes and returns the tokens of one sentence.
    std::string process(std::string_view text) const;

private:
    void case_word(std::string_view prev, std::string& word, std::string_view next) const;

    CaseLists lists_;
};

} // namespace trans
