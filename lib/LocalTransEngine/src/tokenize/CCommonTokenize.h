#pragma once

#include <string>
#include <string_view>

namespace trans {

/// Chinese, Japanese and Korean: every character is a token, but for runs of digits, runs of Latin letters and
/// addresses.
class CCommonTokenize {
public:
    /// The sentence with its characters normalised and one blank between its tokens.
    static std::string postprecess(std::string_view sentence);

    /// The tokens joined into ordinary text.
    static std::string detokenize(std::string_view tokens);
};

} // namespace trans
