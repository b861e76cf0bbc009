#pragma once

#include "engine/LanguageType.h"
#include "engine/Trace.h"
#include "engine/split/CEnSnSplitter.h"
#include "engine/truecase/EnglishTrueCase.h"
#include "engine/truecase/FrenchTrueCase.h"
#include "engine/unkprocess/UnknownWordProcess.h"

namespace trans {

/// Which steps a pair's text takes before and after the decoder, with the word lists that those steps read.
class LanguageSteps {
public:
    /// Throws PackError when the folder lacks a list that the pair needs.
    LanguageSteps(LanguageType source, LanguageType target, const std::filesystem::path& folder);

    std::vector<std::string> splitSentences(std::string_view line) const;
    std::string tokenize(std::string_view sentence) const;
    /// Deals with the decoder's unknown words and gives its output the right capitals.
    std::string postProcess(std::string_view decoded, std::string_view casedSource, Trace& trace) const;
    std::string detokenize(std::string_view tokens, Trace& trace) const;
    /// What stands between two translated sentences.
    std::string_view sentenceSeparator() const;

private:
    std::string processUnknownWords(std::string_view decoded, Trace& trace) const;

    LanguageType source_;
    LanguageType target_;
    T2SMap t2s_;
    CEnSnSplitter englishSplitter_;
    UnknownWordProcess unknownWords_;
    EnglishTrueCase englishCase_;
    FrenchTrueCase frenchCase_;
};

} // namespace trans
