#include "engine/model/BinaryTrie.h"

#include "engine/config/PackError.h"

namespace trans {
namespace {

constexpr FileOffset countSize = sizeof(std::uint32_t);
constexpr FileOffset keySize = sizeof(LabelId);
constexpr FileOffset offsetSize = sizeof(FileOffset);

} // namespace

BinaryTrie::BinaryTrie(const std::string& basePath)
    : index_(basePath + indexSuffix), tree_(basePath + treeSuffix), records_(basePath + recordSuffix),
      rootCount_(index_.read<std::uint32_t>(0).value_or(0))
{
    if (!index_.holds(countSize, rootCount_ * offsetSize))
        throw PackError("The index of " + basePath + " is cut off");
    if (records_.read<std::uint8_t>(0) != recordMagic)
        throw PackError("The records of " + basePath + " do not begin with the magic number");
}

std::optional<BinaryTrie::Entry> BinaryTrie::find(LabelId word) const
{
    if (word >= rootCount_)
        return std::nullopt;
    return findInNode(index_.at<FileOffset>(countSize + word * offsetSize), word);
}

std::optional<BinaryTrie::Entry> BinaryTrie::find(const Entry& prefix, LabelId word) const
{
    return prefix.child == noChild ? std::nullopt : findInNode(prefix.child, word);
}

std::optional<BinaryTrie::Entry> BinaryTrie::findInNode(FileOffset node, LabelId word) const
{
    const FileOffset count = tree_.read<std::uint32_t>(node).value_or(0);
    if (count == 0 || !tree_.holds(node, 2 * countSize + count * (keySize + 2 * offsetSize)))
        return std::nullopt;
    const FileOffset keys = node + countSize;
    FileOffset position = 0;
    for (FileOffset left = count; left > 1;) {
        const FileOffset half = left / 2;
        position += tree_.at<LabelId>(keys + (position + half) * keySize) <= word ? half : 0;
        left -= half;
    }
    if (tree_.at<LabelId>(keys + position * keySize) != word)
        return std::nullopt;
    const FileOffset records = keys + count * keySize + countSize;
    return Entry{.key = keys + position * keySize,
                 .record = tree_.at<FileOffset>(records + position * offsetSize),
                 .child = tree_.at<FileOffset>(records + (count + position) * offsetSize)};
}

} // namespace trans
