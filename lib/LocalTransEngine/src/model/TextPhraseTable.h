#pragma once

#include <filesystem>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

namespace trans {

/// A small table of lines "source ||| target ||| anything", held in memory: the white and the black patch.
/// Phrases are their words with one blank between them.
class TextPhraseTable {
public:
    TextPhraseTable() = default;
    /// Throws PackError unless every line has three fields, or every line five.
    explicit TextPhraseTable(const std::filesystem::path& path);

    /// In the file's order.
    std::span<const std::string> getTargetPhrases(const std::string& source) const;

private:
    std::unordered_map<std::string, std::vector<std::string>> entries_;
};

} // namespace trans
