#pragma once

#include "engine/model/MappedFile.h"

#include <vector>

namespace trans {

/// The words of one side of a phrase table, in byte order. A word's position is its label id.
class Vocabulary {
public:
    /// Throws PackError when the file is malformed.
    explicit Vocabulary(const std::string& path);

    std::size_t size() const { return words_.size(); }
    /// kInvalidLabelId for a word that is not there.
    LabelId getIndex(std::string_view word) const;
    /// The id must be below size().
    std::string_view getKey(LabelId id) const { return words_[id]; }

private:
    MappedFile file_;
    std::vector<std::string_view> words_;
};

} // namespace trans
