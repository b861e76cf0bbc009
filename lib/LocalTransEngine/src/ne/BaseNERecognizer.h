#pragma once

#include "engine/ne/Word.h"

namespace trans::NE {

/// Finds the entities of a source language; this base finds none. An entity is written as one token, its mark:
/// "<<<<kind|value|format>>>>".
class BaseNERecognizer {
public:
    virtual ~BaseNERecognizer() = default;

    /// The tokenised sentence with marks for its entities.
    virtual std::string Recognize(std::string_view sentence, const PhraseTest& isPhrase) const;

    static std::string WriteMarkedSentence(const std::vector<Word>& words);

    /// The sentence with tags for its marks, token for token. `records` become the entities.
    static std::string ReadMarkedSentence(std::string_view marked, std::vector<NEInfo>& records);
};

} // namespace trans::NE
