#pragma once

#include <filesystem>
#include <string_view>

namespace trans {

/// Where the configuration of a pair ("e2c") lies in a data folder: e2c/e2c.ini.
std::filesystem::path configPathOfPair(std::string_view pair, const std::filesystem::path& dataDir);

/// Whether the pair's configuration has a [files] section and every file that it lists is there, of the listed size.
/// Cheap, keeps no state, and may be called on any thread.
bool checkPairData(std::string_view pair, const std::filesystem::path& dataDir);

/// The same, and every file that is listed with a checksum after its size has that checksum. Reads those files whole.
bool verifyPairData(std::string_view pair, const std::filesystem::path& dataDir);

} // namespace trans
