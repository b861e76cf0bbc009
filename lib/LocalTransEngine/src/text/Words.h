#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace trans {

/// The pieces of a text between runs of ASCII white space. They point into the text.
std::vector<std::string_view> SplitWords(std::string_view text);

/// Adds a word to a text whose words stand one blank apart.
void AppendWord(std::string& text, std::string_view word);

template <class Words>
std::string JoinWords(const Words& words)
{
    std::string text;
    for (const auto& word : words)
        AppendWord(text, word);
    return text;
}

/// The text with A to Z lowered and every other byte as it was.
std::string LowerCaseAscii(std::string_view text);

/// The text with every occurrence of `part` taken out, also those that taking one out brings together.
std::string RemoveAll(std::string_view text, std::string_view part);

/// The lines of a word list that are not empty, without their line ends; nothing if it cannot be read.
std::optional<std::vector<std::string>> ReadWordList(const std::filesystem::path& path);

} // namespace trans
