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

    /// What came before a word; by default nothing. Valid until cleanUpAfterSentence().
    struct State {
        /// Stands for the longest known n-gram that ends the history. States that share it are taken to score alike.
        std::uint32_t known = 0;
        std::uint32_t length = 0;
        std::array<LabelId, kMaxOrder - 1> words = {}; ///< The nearest first.
    };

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
        std::array<std::optional<float>, kMaxOrder - 1> backOffs = {}; ///< Of the nearest word, the nearest two, ...
    };

    struct Transition {
        std::uint32_t from = 0;
        LabelId word = kInvalidLabelId;
        std::uint32_t to = 0;
        float score = kLowestScore;
        FileOffset longer = kNoChild; ///< The node of the n-grams that reach further back than the lookup did.
    };

    /// With the nearest `depth` words of the state.
    Transition lookUp(const State& from, std::size_t depth, LabelId word);

    BinaryTrie trie_;
    std::size_t order_;
    std::vector<History> histories_;
    std::unordered_map<FileOffset, std::uint32_t> stateOfKey_;
    /// One slot a hash value; a newcomer replaces what is there.
    std::vector<Transition> cache_;
};

} // namespace trans
