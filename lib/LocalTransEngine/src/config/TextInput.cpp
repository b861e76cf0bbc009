#include "engine/config/TextInput.h"

#include <zlib.h>

namespace trans {

TextInput::TextInput(const std::filesystem::path& path)
{
    // Opening a pipe or a device could wait for ever. zlib passes files that are not compressed through.
    std::error_code error;
    if (std::filesystem::is_regular_file(path, error))
        file_ = gzopen(path.c_str(), "rbe");
}

TextInput::~TextInput()
{
    if (file_)
        gzclose(file_);
}

bool TextInput::readLine(std::string& line)
{
    line.clear();
    if (!file_)
        return false;
    for (int byte; (byte = gzgetc(file_)) >= 0; line += static_cast<char>(byte)) {
        if (byte == '\n')
            return true;
    }
    return !line.empty();
}

} // namespace trans
