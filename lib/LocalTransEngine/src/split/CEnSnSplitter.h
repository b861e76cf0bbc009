#pragma once

#include <filesystem>
#include <set>
#include <string>
#include <string_view>

namespace trans {

/// Cuts a line of English, French or Korean into sentences. Works without `init` too, knowing no abbreviations.
class CEnSnSplitter {
public:
    /// A sentence of more characters is cut into pieces, at a comma or blank if there is one.
    static constexpr size_t kMaxSentenceLength = 500;

    /// Reads the abbreviations from the folder's "HONORIFICS"; fails if there are none.
    bool init(const std::filesystem::path& folder);

    /// The words of the text, cleaned of bad bytes, one blank apart and with the separator after every sentence.
    std::string split(std::string_view text, char separator) const;

private:
    struct tSurroundWordInfo;

    bool is_sentence_end(char mark, const tSurroundWordInfo& around) const;
    bool is_split_point(char mark, const tSurroundWordInfo& around) const;
    bool closesSentence(std::string_view word) const;
    bool isAbbreviation(std::string_view head) const;

    std::set<std::string, std::less<>> honorifics_;
};

} // namespace trans
