#pragma once

#include "engine/Trace.h"
#include "engine/ne/NEProcessor.h"
#include "engine/punc/BasePuncUtil.h"
#include "engine/search/DecodeStep.h"

namespace trans {

/// Turns source tokens into target phrases with the models of one pair.
class Decoder {
public:
    /// Throws PackError when a model cannot be loaded.
    Decoder(Settings settings, LanguageType source, LanguageType target);
    Decoder(const Decoder&) = delete;
    Decoder& operator=(const Decoder&) = delete;

    const Settings& settings() const { return models_.settings; }

    /// The phrases of the best translation, first to last. Every token is covered by exactly one of them.
    /// `typed` are the tokens with their capitals; it lacks an end mark that was added.
    std::vector<PhraseMap> decode(std::span<const std::string_view> tokens, std::span<const std::string_view> typed,
                                  Trace& trace);

    /// Whether the phrase table has a translation for exactly these tokens.
    bool knowsPhrase(std::span<const std::string_view> tokens) const;

private:
    std::size_t lengthOfFirstPiece(std::span<const std::string_view> tokens) const;
    std::vector<PhraseMap> search(const Sentence& sentence, Trace& trace);

    LanguageType source_;
    LanguageType target_;
    ModelSet models_;
    DecodeStep step_;
    BasePuncUtil punctuation_;
};

} // namespace trans
