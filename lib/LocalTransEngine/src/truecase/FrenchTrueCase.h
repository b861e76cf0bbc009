#pragma once

#include "engine/truecase/CaseLists.h"

namespace trans {

/// Gives the decoder's lower-case French its capitals.
class FrenchTrueCase {
public:
    /// Reads "frWord.dic" and "frBiWord.dic" from the folder.
    bool init(const std::filesystem::path& folder);

    /// Takes and returns the tokens of one sentence.
    std::string process(std::string_view text) const;

private:
    void case_word(std::string_view prev, std::string& word, std::string_view next) const;

    CaseLists lists_;
};

} // namespace trans
