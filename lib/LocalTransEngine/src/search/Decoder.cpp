#include "engine/search/Decoder.h"

#include "engine/search/Manager.h"
#include "engine/unkprocess/UnknownWordProcess.h"

namespace trans {

Decoder::Decoder(Settings settings, LanguageType source, LanguageType target)
    : source_(source), target_(target), models_(std::move(settings)), step_(models_), punctuation_(source)
{
}

std::vector<PhraseMap> Decoder::decode(std::span<const std::string_view> tokens)
{
    std::vector<PhraseMap> phrases;
    for (std::size_t done = 0; done < tokens.size();) {
        const auto rest = tokens.subspan(done);
        Sentence piece(rest.first(lengthOfFirstPiece(rest)), source_, target_, models_);
        piece.hasStart &= done == 0;
        piece.hasEnd &= piece.tokens.size() == rest.size();
        const int offset = static_cast<int>(done);
        for (PhraseMap& phrase : search(piece))
            phrases.push_back({std::move(phrase.text), phrase.start + offset, phrase.end + offset});
        done += piece.tokens.size();
    }
    return phrases;
}

/// As many tokens as one search takes, ending with a clause break if there is one.
std::size_t Decoder::lengthOfFirstPiece(std::span<const std::string_view> tokens) const
{
    constexpr std::size_t capacity = SourceCoverage::capacity;
    if (tokens.size() <= capacity)
        return tokens.size();
    std::size_t length = capacity;
    while (length > 0 && !punctuation_.IsBreakPunc(tokens[length - 1]))
        --length;
    return length > 0 ? length : capacity;
}

std::vector<PhraseMap> Decoder::search(const Sentence& sentence)
{
    Manager manager(sentence, models_, step_);
    std::vector<PhraseMap> phrases;
    if (settings().reorderConstraint)
        phrases = manager.processSentence(ConstraintManager(sentence, punctuation_, settings().distortionLimit));
    // Pruning may have kept only hypotheses that the constraints do not let finish.
    if (phrases.empty())
        phrases = manager.processSentence(ConstraintManager());
    if (phrases.empty()) {
        for (int position = 0; position < sentence.size(); ++position)
            phrases.push_back({std::string(sentence.tokens[position]).append(unknownWordMarker), position, position});
    }
    return phrases;
}

} // namespace trans
