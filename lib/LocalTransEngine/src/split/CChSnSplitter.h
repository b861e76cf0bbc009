#pragma once

#include <string>
#include <string_view>

namespace trans {

/// Cuts a line of Chinese or Japanese into sentences, but not inside brackets or quotations.
class CChSnSplitter {
public:
    /// A longer sentence is cut into pieces, at a comma or blank if there is one.
    static constexpr size_t kMaxSentenceLength = 200;

    /// The text, cleaned of bad bytes, with the separator after every sentence.
    static std::string split(std::string_view text, char separator);
};

} // namespace trans
