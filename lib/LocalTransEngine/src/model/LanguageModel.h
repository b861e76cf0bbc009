#pragma once

#include "engine/model/BinaryTrie.h"

#include <array>
#include <span>
#include <unordered_map>
#include <vector>

namespace trans {

/// The back-off n-gram model of the target language. Its ids are those of the phrase table's target vocabulary, and
/// its tree is keyed by reversed n-grams.
class LanguageModel {
public:
    static constexpr std::size_t kMaxOrder = 6;
    /// What an unknown word scores, and the least that any word does.
    static constexpr float kLowestScore = -100;

    /// As much of a history as can still matter: the longest known n-gram that ends it. Equal states score alike from
    /// then on. Valid until cleanUpAfterSentence().
    using State = std::uint32_t;
    static constexpr State kNoHistory = 0;

    /// Throws PackError when the files cannot be used.
    LanguageModel(const std::string& path, std::size_t order);

    /// The natural logarithm of the word's probability after the state, which moves past the word.
    float getValue(State& state, LabelId word);
    float getValue(State& state, std::span<const LabelId> words);

    /// Forgets the states and the cached scores, so that memory does not grow with the text.
    void cleanUpAfterSentence();

private:
    struct History {
        std::size_t length = 0;
        std::array<LabelId, kMaxOrder - 1> words = {};  ///< The nearest first.
        std::array<float, kMaxOrder - 1> backOffs = {}; ///< Of the nearest word, the nearest two, ...
    };
    struct Transition {
        State from = kNoHistory;
        LabelId word = kInvalidLabelId;
        State to = kNoHistory;
        float score = kLowestScore;
    };

    Transition lookUp(State from, LabelId word);

    BinaryTrie trie_;
    std::size_t order_;
    std::vector<History> histories_;
    std::unordered_map<FileOffset, State> stateOfKey_;
    /// One slot a hash value; a newcomer replaces what is there.
    std::vector<Transition> cache_;
};

} // namespace trans
