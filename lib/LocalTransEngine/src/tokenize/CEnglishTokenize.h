#pragma once

#include <string>
#include <string_view>

namespace trans {

/// English: punctuation and clitics stand apart; numbers, abbreviations and web addresses stay whole.
class CEnglishTokenize {
public:
    /// The sentence with its characters normalised and one blank between its tokens.
    static std::string postprecess(std::string_view sentence);

    /// The tokens joined into ordinary text.
    static std::string detokenize(std::string_view tokens);
};

} // namespace trans
