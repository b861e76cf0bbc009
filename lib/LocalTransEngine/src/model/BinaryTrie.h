#pragma once

#include "engine/model/MappedFile.h"

namespace trans {

/// A prefix tree over word ids, read in place from its index, tree and record files. Whatever is damaged in them reads
/// as "not found".
class BinaryTrie {
public:
    /// Where a sequence of words leads.
    struct Entry {
        FileOffset key = kNoOffset;    ///< Where its last word stands in the tree: no two sequences share that.
        FileOffset record = kNoOffset; ///< The sequence's own record, if it has one.
        FileOffset child = kNoChild;   ///< The node of the words that may follow.
    };

    /// Throws PackError when a file is missing, the index is short or the record file is not one.
    explicit BinaryTrie(const std::string& basePath);

    /// The entry of a sequence of one word.
    std::optional<Entry> find(LabelId word) const;
    /// The entry of a sequence that is one word longer.
    std::optional<Entry> find(const Entry& prefix, LabelId word) const;

    const MappedFile& records() const { return records_; }

private:
    std::optional<Entry> findInNode(FileOffset node, LabelId word) const;

    MappedFile index_;
    MappedFile tree_;
    MappedFile records_;
    std::uint32_t rootCount_ = 0;
};

} // namespace trans
