#pragma once

#include "engine/model/Format.h"

#include <cstring>
#include <optional>
#include <string>
#include <string_view>

namespace trans {

/// A file mapped for reading. Only the pages that are touched take memory, and every read is checked against its end.
class MappedFile {
public:
    /// Throws PackError when the file cannot be opened.
    explicit MappedFile(const std::string& path);
    ~MappedFile();
    MappedFile(const MappedFile&) = delete;
    MappedFile& operator=(const MappedFile&) = delete;

    std::string_view bytes() const { return bytes_; }

    bool holds(FileOffset offset, std::uint64_t length) const
    {
        const auto start = static_cast<std::uint64_t>(offset);
        return start <= bytes_.size() && length <= bytes_.size() - start;
    }

    template <typename Value>
    std::optional<Value> read(FileOffset offset) const
    {
        return holds(offset, sizeof(Value)) ? std::optional(at<Value>(offset)) : std::nullopt;
    }

    /// For a range that holds() has confirmed.
    template <typename Value>
    Value at(FileOffset offset) const
    {
        Value value;
        std::memcpy(&value, bytes_.data() + offset, sizeof value);
        return value;
    }

private:
    std::string_view bytes_;
};

} // namespace trans
