/*
 * Splits a mapped file into a count and sorted words, which getIndex() searches by halving. The
 * words are views into file_, so the two belong together.
 */
#include "engine/model/Vocabulary.h"

#include "engine/config/Fields.h"
#include "engine/config/PackError.h"

#include <algorithm>

namespace trans {

Vocabulary::Vocabulary(const std::string& path) : file_(path)
{
    std::string_view text = file_.bytes();
    // Without this the final line break would add an empty word and upset the count.
    if (text.ends_with('\n'))
        text.remove_suffix(1);
    words_ = fields::split(text, "\n");
    const auto count = fields::number<long long>(fields::trim(words_.front()));
    words_.erase(words_.begin());
    if (count && *count < 0)
        throw PackError("Number must be positive");
    // An unreadable count is nullopt, equals no size and fails here.
    if (count != std::ssize(words_) || !std::ranges::is_sorted(words_))
        throw PackError("vocabulary file format error");
}

LabelId Vocabulary::getIndex(std::string_view word) const
{
    const auto found = std::ranges::lower_bound(words_, word);
    return found != words_.end() && *found == word ? static_cast<LabelId>(found - words_.begin()) : kInvalidLabelId;
}

} // namespace trans
