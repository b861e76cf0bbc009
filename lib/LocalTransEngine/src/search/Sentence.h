#pragma once

#include "engine/model/Format.h"
#include "engine/search/Capitals.h"
#include "engine/search/TokenClass.h"

#include <span>
#include <vector>

namespace trans {

struct ModelSet;

/// What one search translates. The tokens point into the caller's text.
struct Sentence {
    Sentence(std::span<const std::string_view> tokens, LanguageType source, LanguageType target,
             const ModelSet& models);

    int size() const { return static_cast<int>(tokens.size()); }

    std::span<const std::string_view> tokens;
    std::vector<LabelId> ids;        ///< In the phrase table's source vocabulary.
    std::vector<TokenClass> classes; ///< All Native when the reordering constraints are off.
    std::vector<Capital> capitals;   ///< None is set until the caller does.

    /// Whether the language model sees the start and the end of a sentence. A word or a short expression is scored as
    /// a fragment, so that it is not bent into a sentence.
    bool hasStart = true;
    bool hasEnd = true;
};

} // namespace trans
