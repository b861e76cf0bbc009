#pragma once

#include <string>
#include <string_view>

namespace trans {

/// French: like English, but accents are kept, and so are apostrophes inside words and decimal commas.
class CFrenchTokenize {
public:
    /// The sentence with its characters normalised and one blank between its tokens.
    static std::string postprecess(std::string_view sentence);

    /// The tokens joined into ordinary text.
    static std::string detokenize(std::string_view tokens);
};

} // namespace trans
