/*
 * Cuts the tokens into pieces that one search can hold, searches each piece by itself and joins
 * the phrases, with their positions shifted back to the whole list. The models and the option
 * lookup serve all pieces, while stacks, coverage and language model state start afresh, so no
 * phrase or reordering crosses a cut.
 */
#include "engine/search/Decoder.h"

#include "engine/search/Manager.h"

namespace trans {

Decoder::Decoder(Settings settings, LanguageType source, LanguageType target)
    : source_(source), target_(target), models_(std::move(settings)), step_(models_), punctuation_(source)
{
}

std::vector<PhraseMap> Decoder::decode(std::span<const std::string_view> tokens,
                                       std::span<const std::string_view> typed, Trace& trace)
{
    const std::vector<Capital> capitals = findCapitals(typed, models_.phraseTable.sourceVocabulary());
    std::vector<PhraseMap> phrases;
    for (std::size_t done = 0; done < tokens.size();) {
        const auto rest = tokens.subspan(done);
        Sentence piece(rest.first(lengthOfFirstPiece(rest)), source_, target_, models_);
        // The second bound leaves tokens beyond the end of the capitals, such as an added end
        // mark, without one.
        for (std::size_t i = 0; i < piece.tokens.size() && done + i < capitals.size(); ++i)
            piece.capitals[i] = capitals[done + i];
        // Only the first piece may start a sentence and only the last may end it. The &= keeps a
        // false that Sentence has set for a fragment.
        piece.hasStart &= done == 0;
        piece.hasEnd &= piece.tokens.size() == rest.size();
        const int offset = static_cast<int>(done);
        for (PhraseMap& phrase : search(piece, trace))
            phrases.push_back({std::move(phrase.text), phrase.start + offset, phrase.end + offset});
        done += piece.tokens.size();
    }
    return phrases;
}

bool Decoder::knowsPhrase(std::span<const std::string_view> tokens) const
{
    std::vector<LabelId> ids;
    for (const std::string_view token : tokens)
        ids.push_back(models_.phraseTable.sourceVocabulary().getIndex(token));
    return std::ssize(ids) <= settings().maxPhraseLength && !models_.phraseTable.getTargetCandidates(ids).empty();
}

/// As many tokens as one search takes, ending with a clause break if there is one.
std::size_t Decoder::lengthOfFirstPiece(std::span<const std::string_view> tokens) const
{
    constexpr std::size_t kCapacity = SourceCoverage::kCapacity;
    if (tokens.size() <= kCapacity)
        return tokens.size();
    std::size_t length = kCapacity;
    // If the last break among the first 128 tokens is at index 99, the piece has 100 tokens and
    // the break stays with the clause it closes.
    while (length > 0 && !punctuation_.IsBreakPunc(tokens[length - 1]))
        --length;
    return length > 0 ? length : kCapacity;
}

std::vector<PhraseMap> Decoder::search(const Sentence& sentence, Trace& trace)
{
    return Manager(sentence, models_, step_, trace)
        .processSentence(settings().reorderConstraint
                             ? ConstraintManager(sentence, punctuation_, settings().distortionLimit)
                             : ConstraintManager());
}

} // namespace trans
