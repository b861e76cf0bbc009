/*
 * Scores target words with back-off n-grams and remembers what it has worked out. getValue() takes
 * a transition from the cache or has lookUp() build it by walking the trie from the word into the
 * past, then moves the state on. States, cache slots and stateOfKey_ refer to entries of
 * histories_ by index, so all three stores are reset together.
 */
#include "engine/model/LanguageModel.h"

#include "engine/config/PackError.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace trans {
namespace {

constexpr int kCacheBits = 13;

} // namespace

LanguageModel::LanguageModel(const std::string& path, std::size_t order)
    : trie_(path + kLanguageModelSuffix), order_(order)
{
    if (order < 1 || order > kMaxOrder)
        throw PackError("Failed to Load Language Model " + path);
    cleanUpAfterSentence();
}

float LanguageModel::getValue(State& state, LabelId word)
{
    // The top 13 bits of the product pick one of 8192 slots. Different pairs can meet in a slot,
    // hence the comparison of both from and word.
    const std::uint64_t hash = ((std::uint64_t{state.known} << 32) | word) * 0x9E3779B97F4A7C15u;
    const std::size_t depth = histories_[state.known].length;
    Transition& cached = cache_[hash >> (64 - kCacheBits)];
    if (cached.from != state.known || cached.word != word)
        cached = lookUp(state, depth, word);

    // A pruned model may have "a b c" without "a b". That is rare, so only then is the cache passed by.
    const bool reachesFurther =
        cached.longer != kNoChild && depth < state.length && trie_.find({.child = cached.longer}, state.words[depth]);
    // The further lookup is not cached: its result depends on words that the slot's key, known and
    // word, does not cover.
    const Transition transition = reachesFurther ? lookUp(state, state.length, word) : cached;

    state.known = transition.to;
    // With order 3 the length goes 0, 1, 2 and stays 2. The swaps then put the word in front and
    // push the oldest one out.
    state.length += state.length + 1 < order_;
    for (LabelId& nearer : state.words)
        std::swap(nearer, word);
    return transition.score;
}

float LanguageModel::getValue(State& state, std::span<const LabelId> words)
{
    float score = 0;
    for (const LabelId word : words)
        score += getValue(state, word);
    return score;
}

void LanguageModel::cleanUpAfterSentence()
{
    // Entry 0 is the empty history, where a default State and a transition without a known n-gram
    // point.
    histories_.assign(1, {});
    stateOfKey_.clear();
    cache_.assign(std::size_t{1} << kCacheBits, {});
}

LanguageModel::Transition LanguageModel::lookUp(const State& from, std::size_t depth, LabelId word)
{
    const History& history = histories_[from.known];
    Transition transition{.from = from.known, .word = word};
    History next;
    FileOffset nextKey = kNoOffset;
    std::size_t matched = 0;
    float probability = 0;

    // Each step makes the n-gram one word longer, towards the past.
    auto entry = trie_.find(word);
    for (std::size_t length = 1; entry; ++length) {
        const auto record = trie_.records().read<NgramRecord>(entry->record);
        if (record) {
            matched = length;
            probability = record->probability;
            // An n-gram of full order is no history, as the next word can look back on order_ - 1
            // words at most.
            if (length < order_) {
                next.backOffs[length - 1] = record->backOff;
                next.length = length;
                nextKey = entry->key;
            }
        }
        if (length > depth) {
            transition.longer = entry->child;
            break;
        }
        entry = trie_.find(*entry, from.words[length - 1]);
    }

    if (matched == 0)
        return transition;
    // If two words of history are known but just a bigram matched, backOffs[1], the weight of both
    // words together, is added.
    for (std::size_t length = matched; length <= history.length && history.backOffs[length - 1]; ++length)
        probability += *history.backOffs[length - 1];
    if (const float score = probability * std::numbers::ln10_v<float>; std::isfinite(score))
        transition.score = std::max(kLowestScore, score);
    if (next.length > 0) {
        const auto [known, isNew] = stateOfKey_.try_emplace(nextKey, static_cast<std::uint32_t>(histories_.size()));
        if (isNew)
            histories_.push_back(next);
        transition.to = known->second;
    }
    return transition;
}

} // namespace trans
