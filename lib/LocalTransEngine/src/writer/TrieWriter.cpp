#include "engine/writer/TrieWriter.h"

#include "engine/config/PackError.h"

#include <algorithm>
#include <fstream>

namespace trans {

void TrieWriter::add(std::span<const LabelId> key)
{
    items_.push_back({{key.begin(), key.end()}, std::ssize(records_)});
}

void TrieWriter::save(const std::string& basePath)
{
    std::ranges::sort(items_, {}, &Item::key);
    if (std::ranges::adjacent_find(items_, {}, &Item::key) != items_.end())
        throw PackError("An entry of " + basePath + " is given twice");

    // The offset 0 stands for "no child", so no node may lie there.
    std::string tree(sizeof(std::uint32_t), '\0');
    std::vector<FileOffset> roots(items_.empty() ? 0 : items_.back().key.front() + 1, kNoOffset);
    for (std::span<const Item> rest = items_; !rest.empty();) {
        const auto group = takeGroup(rest, 0);
        roots[group.front().key.front()] = writeNode(group, 0, tree);
    }
    std::string index;
    append(index, static_cast<std::uint32_t>(roots.size()));
    for (const FileOffset root : roots)
        append(index, root);

    writeFile(basePath + kIndexSuffix, index);
    writeFile(basePath + kTreeSuffix, tree);
    writeFile(basePath + kRecordSuffix, records_);
}

std::span<const TrieWriter::Item> TrieWriter::takeGroup(std::span<const Item>& items, std::size_t depth)
{
    const LabelId word = items.front().key[depth];
    const auto end = std::ranges::find_if(items, [&](const Item& item) { return item.key[depth] != word; });
    const std::span<const Item> group(items.begin(), end);
    items = items.subspan(group.size());
    return group;
}

/// The items are sorted, agree in their first `depth` words and are all longer. Children are written first.
FileOffset TrieWriter::writeNode(std::span<const Item> items, std::size_t depth, std::string& tree)
{
    std::string keys, records, children;
    std::uint32_t count = 0;
    for (; !items.empty(); ++count) {
        const auto group = takeGroup(items, depth);
        const bool endsHere = group.front().key.size() == depth + 1;
        const auto longer = group.subspan(endsHere ? 1 : 0);
        append(keys, group.front().key[depth]);
        append(records, endsHere ? group.front().record : kNoOffset);
        append(children, longer.empty() ? kNoChild : writeNode(longer, depth + 1, tree));
    }
    const FileOffset offset = std::ssize(tree);
    append(tree, count);
    tree += keys;
    append(tree, count);
    tree.append(records).append(children);
    return offset;
}

void writeFile(const std::string& path, std::string_view bytes)
{
    std::ofstream file(path, std::ios::binary);
    if (!file.write(bytes.data(), std::ssize(bytes)).flush())
        throw PackError("Can not write " + path);
}

} // namespace trans
