/*
 * Loads character pairs into a hash map and converts by lookup; a character without an entry stays
 * as it is. Files loaded in turn add up, a later pair replacing an earlier one for the same
 * character.
 */
#include "engine/text/T2SMap.h"

#include "engine/text/Utf8.h"
#include "engine/text/Words.h"

#include <iostream>

namespace trans {

bool T2SMap::LoadT2SMap(const std::filesystem::path& path)
{
    const auto lines = ReadWordList(path);
    if (!lines) {
        std::cerr << "ERROR: can't open dict\n";
        return false;
    }
    constexpr size_t kLongestEntry = 9;
    for (const std::string& line : *lines) {
        const std::u32string pair = DecodeUtf8(line);
        // The line's length counts bytes: two characters of three bytes pass with 6, while four
        // make 12 and are skipped.
        if (!line.starts_with('#') && line.size() <= kLongestEntry && pair.size() >= 2)
            simplified_[pair[0]] = pair[1];
    }
    return true;
}

std::string T2SMap::ConvertT2S(std::string_view text) const
{
    std::u32string characters = DecodeUtf8(text);
    for (char32_t& c : characters) {
        if (const auto found = simplified_.find(c); found != simplified_.end())
            c = found->second;
    }
    return EncodeUtf8(characters);
}

} // namespace trans
