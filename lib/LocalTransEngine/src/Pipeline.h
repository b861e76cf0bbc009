#pragma once

#include "engine/LanguageSteps.h"
#include "engine/Translation.h"
#include "engine/search/Decoder.h"

namespace trans {

/// One loaded pair: takes a text through every step, from cutting it into sentences to joining their translations.
class Pipeline {
public:
    /// Throws PackError when the pair's models or word lists cannot be loaded.
    Pipeline(Settings settings, LanguageType source, LanguageType target);

    Translation translateLines(std::string_view text, const Progress& progress);

private:
    std::string translateSentence(std::string_view sentence, Trace& trace);

    LanguageType source_;
    Decoder decoder_;
    LanguageSteps steps_;
    NEProcessor entities_;
};

} // namespace trans
