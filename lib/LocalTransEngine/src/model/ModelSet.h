#pragma once

#include "engine/config/Settings.h"
#include "engine/model/LanguageModel.h"
#include "engine/model/PhraseTable.h"
#include "engine/model/TextPhraseTable.h"

#include <set>

namespace trans {

/// The settings and the models of one language pair. It exists whole or not at all.
struct ModelSet {
    /// Throws PackError when a model cannot be loaded.
    explicit ModelSet(Settings settings);

    const Settings settings;
    LanguageModel languageModel;
    const PhraseTable phraseTable;
    /// Translations that win over all others, and translations of the phrase table that are never used.
    const TextPhraseTable whitePatch;
    const TextPhraseTable blackPatch;
    /// The words with which a short fragment counts as the start of a sentence. Without the list, every word does.
    const std::optional<std::set<std::string, std::less<>>> headWords;
    /// The language model's words for the two ends of a sentence.
    const LabelId sentenceStart;
    const LabelId sentenceEnd;
};

} // namespace trans
