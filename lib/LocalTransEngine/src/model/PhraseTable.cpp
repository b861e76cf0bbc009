/*
 * Finds a source phrase in the trie and decodes its record into candidates. The constructor first
 * checks that the record file has the expected numbers of scores, since readCandidates() relies on
 * them to know where a candidate ends.
 */
#include "engine/model/PhraseTable.h"

#include "engine/config/PackError.h"

#include <algorithm>
#include <cmath>

namespace trans {
namespace {

/// A longer translation or a larger score can only come from a damaged file.
constexpr std::uint32_t kLongestTarget = 256;
constexpr float kLargestScore = 1e9f;

// The range is checked before the resize, so a count that runs past the file allocates nothing.
// The offset moves on only after success.
template <typename Value>
bool readArray(const MappedFile& file, FileOffset& offset, std::size_t count, std::vector<Value>& values)
{
    if (!file.holds(offset, count * sizeof(Value)))
        return false;
    values.resize(count);
    for (Value& value : values) {
        value = file.at<Value>(offset);
        offset += sizeof(Value);
    }
    return true;
}

} // namespace

PhraseTable::PhraseTable(const std::string& path, std::size_t translationScores, std::size_t reorderingScores)
    : trie_(path + kPhraseTableSuffix), source_(path + kPhraseTableSuffix + kSourceVocabularySuffix),
      target_(path + kPhraseTableSuffix + kTargetVocabularySuffix), scoreCount_(translationScores + reorderingScores)
{
    const MappedFile& records = trie_.records();
    // The counts follow the first byte, at offsets 1 and 5. A file too short for them reads as
    // nullopt, which differs from any number and is refused too.
    if (records.read<std::uint32_t>(1) != translationScores || records.read<std::uint32_t>(5) != reorderingScores)
        throw PackError("The table " + path + " holds other numbers of scores than the configuration has weights");
}

std::vector<PhraseTable::Candidate> PhraseTable::getTargetCandidates(std::span<const LabelId> source) const
{
    auto entry = source.empty() ? std::nullopt : trie_.find(source.front());
    // Each word leads one level down the trie, and the first one missing ends the walk without a
    // result.
    for (std::size_t i = 1; entry && i < source.size(); ++i)
        entry = trie_.find(*entry, source[i]);
    return entry ? readCandidates(entry->record) : std::vector<Candidate>();
}

std::vector<PhraseTable::Candidate> PhraseTable::readCandidates(FileOffset offset) const
{
    const MappedFile& file = trie_.records();
    const auto readCount = [&] {
        const auto count = file.read<std::uint32_t>(offset);
        offset += count ? sizeof *count : 0;
        return count;
    };
    std::vector<Candidate> candidates;
    for (std::uint32_t left = readCount().value_or(0); left > 0; --left) {
        Candidate& candidate = candidates.emplace_back();
        const auto length = readCount();
        // The order matters, as both readArray() calls advance the same offset: length, words,
        // scores. A NaN score fails the comparison and counts as damage.
        const bool sound =
            length && *length <= kLongestTarget && readArray(file, offset, *length, candidate.words) &&
            readArray(file, offset, scoreCount_, candidate.scores) &&
            std::ranges::all_of(candidate.words, [this](LabelId word) { return word < target_.size(); }) &&
            std::ranges::all_of(candidate.scores, [](float score) { return std::abs(score) <= kLargestScore; });
        // One bad candidate discards the earlier ones as well, so a record is used whole or not at
        // all.
        if (!sound)
            return {};
    }
    return candidates;
}

} // namespace trans
