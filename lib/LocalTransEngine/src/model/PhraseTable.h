#pragma once

#include "engine/model/BinaryTrie.h"
#include "engine/model/Vocabulary.h"

#include <span>

namespace trans {

/// The combined phrase and reordering table: for every known source phrase, its translations with their scores.
class PhraseTable {
public:
    struct Candidate {
        std::vector<LabelId> words;
        std::vector<float> scores; ///< The translation scores, then the reordering scores.
    };

    /// Throws PackError when the files cannot be used or hold other numbers of scores.
    PhraseTable(const std::string& path, std::size_t translationScores, std::size_t reorderingScores);

    const Vocabulary& sourceVocabulary() const { return source_; }
    const Vocabulary& targetVocabulary() const { return target_; }

    /// In the table's order. None for an unknown phrase or a damaged record.
    std::vector<Candidate> getTargetCandidates(std::span<const LabelId> source) const;

private:
    std::vector<Candidate> readCandidates(FileOffset offset) const;

    BinaryTrie trie_;
    Vocabulary source_;
    Vocabulary target_;
    std::size_t scoreCount_;
};

} // namespace trans
