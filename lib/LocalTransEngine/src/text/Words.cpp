/*
 * Splits, joins and cleans byte strings without regard to locale, and reads word lists into
 * memory.
 */
#include "engine/text/Words.h"

#include "engine/text/Characters.h"

#include <algorithm>
#include <fstream>

namespace trans {

std::vector<std::string_view> SplitWords(std::string_view text)
{
    constexpr std::string_view kWhiteSpace = " \t\n\v\f\r";
    std::vector<std::string_view> words;
    for (size_t start = text.find_first_not_of(kWhiteSpace); start != text.npos;) {
        // The last word may have no white space behind it; npos then becomes the end of the text.
        const size_t end = std::min(text.find_first_of(kWhiteSpace, start), text.size());
        words.push_back(text.substr(start, end - start));
        start = text.find_first_not_of(kWhiteSpace, end);
    }
    return words;
}

void AppendWord(std::string& text, std::string_view word)
{
    if (!text.empty() && !word.empty())
        text += ' ';
    text += word;
}

std::string LowerCaseAscii(std::string_view text)
{
    std::string result(text);
    std::ranges::transform(result, result.begin(), ToAsciiLower);
    return result;
}

std::string RemoveAll(std::string_view text, std::string_view part)
{
    std::string result;
    for (const char c : text) {
        result += c;
        // Checking after each byte lets removals meet: taking "ab" out of "aab" leaves "a", and a
        // "b" after that completes another "ab".
        if (result.ends_with(part))
            result.resize(result.size() - part.size());
    }
    return result;
}

std::optional<std::vector<std::string>> ReadWordList(const std::filesystem::path& path)
{
    std::ifstream file(path, std::ios::binary);
    std::vector<std::string> lines;
    for (std::string line; std::getline(file, line);) {
        // Done before the test for empty lines, so that a bare "\r\n" is dropped as well.
        if (line.ends_with('\r'))
            line.pop_back();
        if (!line.empty())
            lines.push_back(std::move(line));
    }
    // A file that did not open never reaches its end and yields nothing, while an empty file
    // yields an empty list.
    if (!file.eof() || file.bad())
        return std::nullopt;
    return lines;
}

} // namespace trans
