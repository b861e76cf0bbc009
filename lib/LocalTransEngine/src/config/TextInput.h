#pragma once

#include <filesystem>
#include <string>

struct gzFile_s;

namespace trans {

/// The lines of a text file, plain or gzip-compressed. A file that cannot be read has no lines.
class TextInput {
public:
    explicit TextInput(const std::filesystem::path& path);
    ~TextInput();
    TextInput(const TextInput&) = delete;
    TextInput& operator=(const TextInput&) = delete;

    /// Reads the next line, without its line feed. False at the end.
    bool readLine(std::string& line);

private:
    gzFile_s* file_ = nullptr;
};

} // namespace trans
