#include "engine/PackCheck.h"

#include <fstream>
#include <sstream>

namespace trans {

std::filesystem::path configPathOfPair(std::string_view pair, const std::filesystem::path& dataDir)
{
    return dataDir / pair / (std::string(pair) + ".ini");
}

bool checkPairData(std::string_view pair, const std::filesystem::path& dataDir)
{
    std::ifstream config(configPathOfPair(pair, dataDir));
    bool inSection = false;
    for (std::string line; std::getline(config, line);) {
        std::istringstream fields(line);
        std::string name;
        if (!(fields >> name))
            continue;
        if (!inSection) {
            std::string rest;
            inSection = name == "[files]" && !(fields >> rest);
            continue;
        }
        if (name.starts_with('['))
            break;
        long long size = 0;
        if (!(fields >> size) || size == 0)
            continue;
        std::error_code error;
        const auto actual = std::filesystem::file_size(dataDir / std::filesystem::path(name).relative_path(), error);
        if (error || actual != static_cast<std::uintmax_t>(size))
            return false;
    }
    return inSection;
}

} // namespace trans
