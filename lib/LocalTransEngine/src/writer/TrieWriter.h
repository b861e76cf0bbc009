#pragma once

#include "engine/model/Format.h"

#include <span>
#include <string>
#include <vector>

namespace trans {

/// Writes the index, tree and record files that BinaryTrie reads.
class TrieWriter {
public:
    /// Appends to the record file: a header, or the record of the key that was added last.
    template <typename Value>
    void write(const Value& value)
    {
        append(records_, value);
    }

    /// Begins the record of a sequence of words. Each sequence is added once, in any order.
    void add(std::span<const LabelId> key);

    /// Throws PackError when a key was added twice or a file cannot be written.
    void save(const std::string& basePath);

private:
    struct Item {
        std::vector<LabelId> key;
        FileOffset record;
    };

    template <typename Value>
    static void append(std::string& bytes, const Value& value)
    {
        bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
    }

    static FileOffset writeNode(std::span<const Item> items, std::size_t depth, std::string& tree);
    /// Takes the leading items that have the same word at that depth.
    static std::span<const Item> takeGroup(std::span<const Item>& items, std::size_t depth);

    std::vector<Item> items_;
    std::string records_ = std::string(1, static_cast<char>(kRecordMagic));
};

/// Throws PackError when the file cannot be written.
void writeFile(const std::string& path, std::string_view bytes);

} // namespace trans
