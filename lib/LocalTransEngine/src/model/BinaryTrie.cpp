/*
 * Looks up word sequences in mapped files, one word at a time. The index leads from the first
 * word's id to a node of the tree, and each entry found there names the node for the next word.
 * Sizes are checked before the unchecked reads, so a node that is cut off ends the search as not
 * found.
 */
#include "engine/model/BinaryTrie.h"

#include "engine/config/PackError.h"

namespace trans {
namespace {

constexpr FileOffset kCountSize = sizeof(std::uint32_t);
constexpr FileOffset kKeySize = sizeof(LabelId);
constexpr FileOffset kOffsetSize = sizeof(FileOffset);

} // namespace

BinaryTrie::BinaryTrie(const std::string& basePath)
    : index_(basePath + kIndexSuffix), tree_(basePath + kTreeSuffix), records_(basePath + kRecordSuffix),
      rootCount_(index_.read<std::uint32_t>(0).value_or(0))
{
    // The index is a count followed by one offset for each word id. This check covers the whole
    // table, so find only has to compare the id with the count.
    if (!index_.holds(kCountSize, rootCount_ * kOffsetSize))
        throw PackError("The index of " + basePath + " is cut off");
    if (records_.read<std::uint8_t>(0) != kRecordMagic)
        throw PackError("The records of " + basePath + " do not begin with the magic number");
}

std::optional<BinaryTrie::Entry> BinaryTrie::find(LabelId word) const
{
    if (word >= rootCount_)
        return std::nullopt;
    return findInNode(index_.at<FileOffset>(kCountSize + word * kOffsetSize), word);
}

std::optional<BinaryTrie::Entry> BinaryTrie::find(const Entry& prefix, LabelId word) const
{
    return prefix.child == kNoChild ? std::nullopt : findInNode(prefix.child, word);
}

std::optional<BinaryTrie::Entry> BinaryTrie::findInNode(FileOffset node, LabelId word) const
{
    const FileOffset count = tree_.read<std::uint32_t>(node).value_or(0);
    // A node holds its count, the keys, one more field of the count's size, the record offsets and
    // the child offsets.
    if (count == 0 || !tree_.holds(node, 2 * kCountSize + count * (kKeySize + 2 * kOffsetSize)))
        return std::nullopt;
    const FileOffset keys = node + kCountSize;
    FileOffset position = 0;
    // Keys must ascend. The position stays on the last key known not to exceed the word, or on 0.
    // For 5 in 2, 5, 9 it moves to 1, stays there because 9 is too large, and ends with one key
    // left.
    for (FileOffset left = count; left > 1;) {
        const FileOffset half = left / 2;
        position += tree_.at<LabelId>(keys + (position + half) * kKeySize) <= word ? half : 0;
        left -= half;
    }
    if (tree_.at<LabelId>(keys + position * kKeySize) != word)
        return std::nullopt;
    const FileOffset records = keys + count * kKeySize + kCountSize;
    return Entry{.key = keys + position * kKeySize,
                 .record = tree_.at<FileOffset>(records + position * kOffsetSize),
                 .child = tree_.at<FileOffset>(records + (count + position) * kOffsetSize)};
}

} // namespace trans
