#pragma once

#include <filesystem>
#include <string>

namespace trans {

/// A file's checksum as a configuration lists it: "crc32:" and eight hexadecimal digits.
std::string checksumOfFile(const std::filesystem::path& path);

inline constexpr std::string_view kChecksumPrefix = "crc32:";

} // namespace trans
