/*
 * Builds the list of translation options for one source span. Options come from the phrase table,
 * from the white patch and, for a single word, from the word itself; each is scored through
 * makeOption and the merged list is cut to the configured limit. getOptions drives this and hands
 * out shared lists, some of which it keeps in a cache keyed by the source text. The cache and its
 * queue of phrases must change together, and getOptions returns null when a span has no options.
 */
#include "engine/search/DecodeStep.h"

#include "engine/search/PartTransOptColl.h"
#include "engine/text/Words.h"

#include <algorithm>
#include <numeric>

namespace trans {
namespace {

constexpr float kUnknownWordScore = -100;
constexpr float kWhitePatchScore = 10000;
constexpr std::array<float, 6> kWhitePatchReordering = {1, 0, 0, 1, 0, 0};

} // namespace

std::shared_ptr<const TransOptList> DecodeStep::getOptions(const Sentence& sentence, SourceSpan span)
{
    const std::string source = JoinWords(sentence.tokens.subspan(span.start, span.length()));
    const auto capitals = std::span(sentence.capitals).subspan(span.start, span.length());
    // A name is looked up for single tokens only.
    const LabelId name = span.length() == 1 ? capitals.front().name : kInvalidLabelId;
    // A name is no part of a phrase such as "pay bill", but may be of a longer name: "White House".
    const bool mayBeWords = std::ranges::none_of(capitals, &Capital::isSurelyName) ||
                            (span.length() > 1 && std::ranges::all_of(capitals, &Capital::isCapitalized));
    // A span that mixes a sure name with a token typed small has no options of its own; its words
    // must be translated by other spans.
    if (!mayBeWords && name == kInvalidLabelId)
        return nullptr;
    // The key is the source text alone and does not tell that a name was found, so spans with a
    // name neither read the cache nor enter it.
    if (const auto cached = cache_.find(source); cached != cache_.end() && name == kInvalidLabelId)
        return cached->second;

    PartTransOptColl partial(models_.settings.maxPartialTransOpt);
    if (mayBeWords) {
        const bool isForeignWord = span.length() == 1 && sentence.classes[span.start] == TokenClass::Foreign;
        partial.add(tableOptions(std::span(sentence.ids).subspan(span.start, span.length()), source, isForeignWord));
    }
    // A capitalised token that is not surely a name gets both sets of options, those of the word
    // and those of the name.
    if (name != kInvalidLabelId)
        partial.add(tableOptions({&name, 1}, source, false));
    partial.add(whitePatchOptions(source));
    TransOptList options = partial.take();
    // Ensures that a single word has at least one option, so only longer spans can be empty below.
    if (span.length() == 1)
        addPassThroughOption(source, options);
    if (options.empty())
        return nullptr;
    // Cutting comes after all sources are merged, so the word itself competes with the rest.
    keepBest(options, models_.settings.maxTransOptPerCoverage);

    // Shared ownership keeps a list alive for its users even after the cache has dropped it.
    auto shared = std::make_shared<const TransOptList>(std::move(options));
    if (models_.settings.usePersistentCache && name == kInvalidLabelId)
        remember(source, shared);
    return shared;
}

TransOptList DecodeStep::tableOptions(std::span<const LabelId> ids, const std::string& source, bool isForeignWord)
{
    const Weights& weights = models_.settings.weights;
    const PhraseTable& table = models_.phraseTable;
    TransOptList options;
    // The text must be built before makeOption is called, because the words are moved into the
    // option there.
    for (auto& [words, scores] : table.getTargetCandidates(ids)) {
        std::string text;
        for (const LabelId word : words)
            AppendWord(text, table.targetVocabulary().getKey(word));
        const float score =
            std::inner_product(weights.translation.begin(), weights.translation.end(), scores.begin(), 0.0f);
        TransOpt& option = options.emplace_back(makeOption(std::move(text), std::move(words), score));
        // The scores hold the translation scores first and the reordering scores right after them,
        // hence the offset.
        for (std::size_t i = 0; i < weights.reordering.size(); ++i)
            option.reordering[i] = weights.reordering[i] * scores[weights.translation.size() + i];
    }
    // The limit applies before the bans, so a banned option has already used up a place and the
    // result can be shorter than the limit.
    keepBest(options, models_.settings.tableLimit);

    const auto banned = models_.blackPatch.getTargetPhrases(source);
    // For a foreign word the table may only confirm the word unchanged; any other translation of
    // it is dropped.
    std::erase_if(options, [&](const TransOpt& option) {
        return std::ranges::count(banned, option.text) > 0 || (isForeignWord && option.text != source);
    });
    return options;
}

TransOptList DecodeStep::whitePatchOptions(const std::string& source)
{
    const Weights& weights = models_.settings.weights;
    TransOptList options;
    for (const std::string& text : models_.whitePatch.getTargetPhrases(source)) {
        // The score is shared out among all translation scores but the last, which is 1.
        const float share = kWhitePatchScore / static_cast<float>(weights.translation.size() - 1);
        // With five weights the share is 10000 / 4 = 2500. If the first four are 0.2 each, the
        // score is 2500 * 0.8 = 2000 plus the last weight. At least two translation weights are
        // needed.
        const float score = share * std::accumulate(weights.translation.begin(), weights.translation.end() - 1, 0.0f) +
                            weights.translation.back();
        std::vector<LabelId> words;
        for (const std::string_view word : SplitWords(text))
            words.push_back(models_.phraseTable.targetVocabulary().getIndex(word));
        TransOpt& option = options.emplace_back(makeOption(text, std::move(words), score));
        // The fixed scores fit a model with six reordering weights, of which they pick the first
        // and the fourth. For any other number the option keeps the reordering values it was made
        // with.
        if (weights.reordering.size() == kWhitePatchReordering.size())
            std::ranges::transform(kWhitePatchReordering, weights.reordering, option.reordering.begin(),
                                   std::multiplies());
    }
    return options;
}

void DecodeStep::addPassThroughOption(const std::string& word, TransOptList& options)
{
    // If a translation already equals the word, a second copy marked as unknown would only take up
    // a place.
    if (std::ranges::count(options, word, &TransOpt::text) > 0)
        return;
    const LabelId id = models_.phraseTable.targetVocabulary().getIndex(word);
    options.emplace_back(makeOption(word, {id}, kUnknownWordScore)).isUnknown = true;
}

TransOpt DecodeStep::makeOption(std::string text, std::vector<LabelId> words, float score)
{
    const Weights& weights = models_.settings.weights;
    // The phrase penalty is added once, the word penalty subtracted per target word: with -2, 0.5,
    // 0.3 and three words, -2 + 0.5 - 0.9 = -2.4.
    score += weights.phrasePenalty - weights.wordPenalty * static_cast<float>(words.size());
    LanguageModel::State state;
    // The language model starts from a fresh state, without the words that will precede the
    // phrase. Its value is therefore an estimate and goes into futureScore, not into score.
    const float futureScore = score + weights.languageModel * models_.languageModel.getValue(state, words);
    return {.text = std::move(text), .words = std::move(words), .score = score, .futureScore = futureScore};
}

void DecodeStep::remember(const std::string& source, std::shared_ptr<const TransOptList> options)
{
    // The oldest phrase leaves first, however often it was used. Testing for equality is enough,
    // as entries are added one at a time.
    if (cachedPhrases_.size() == kCacheCapacity) {
        cache_.erase(cachedPhrases_.front());
        cachedPhrases_.pop_front();
    }
    // Called only after a cache miss, so the phrase is new to both containers. A repeated one
    // would stand twice in the queue but once in the map.
    cache_.emplace(source, std::move(options));
    cachedPhrases_.push_back(source);
}

} // namespace trans
