#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <unordered_map>

namespace trans {

/// Turns Traditional Chinese into Simplified, character by character.
class T2SMap {
public:
    /// Adds the pairs of a file such as "t2s.properties": on each line a Traditional character, then its Simplified
    /// one.
    bool LoadT2SMap(const std::filesystem::path& path);

    std::string ConvertT2S(std::string_view text) const;

private:
    std::unordered_map<char32_t, char32_t> simplified_;
};

} // namespace trans
