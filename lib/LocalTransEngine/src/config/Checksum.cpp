#include "engine/config/Checksum.h"

#include <cstdio>
#include <fstream>
#include <vector>
#include <zlib.h>

namespace trans {

std::string checksumOfFile(const std::filesystem::path& path)
{
    // Read rather than mapped, so that the whole file does not count as the program's memory.
    std::ifstream file(path, std::ios::binary);
    std::vector<char> buffer(1 << 16);
    uLong sum = 0;
    while (file.read(buffer.data(), std::ssize(buffer)).gcount() > 0)
        sum = crc32(sum, reinterpret_cast<const Bytef*>(buffer.data()), static_cast<uInt>(file.gcount()));
    char digits[9];
    std::snprintf(digits, sizeof digits, "%08x", static_cast<unsigned>(sum));
    return std::string(kChecksumPrefix) + digits;
}

} // namespace trans
