#pragma once

#include "engine/LanguageType.h"
#include "engine/ne/NEInfo.h"

#include <memory>
#include <vector>

namespace trans {

namespace NE {
class BaseNERecognizer;
class BaseNETranslator;
} // namespace NE

/// One phrase of a translation, as the search hands it over.
struct PhraseMap {
    std::string text; ///< the target tokens, with tags and unknown-word markers
    int start = -1;   ///< the first source token that it covers
    int end = -1;     ///< the last one
};

/// What is remembered about the entities of one sentence from before decoding until after.
struct NEContext {
    std::vector<NE::NEInfo> entities; ///< in the order of the source, filled by `ExtractNETags`
    std::vector<PhraseMap> segments;  ///< filled by the caller, from the FIRST phrase of the translation to the last
};

/// The entity steps of one language pair, in the order in which a sentence passes them.
class NEProcessor {
public:
    NEProcessor(LanguageType source, LanguageType target);
    NEProcessor(NEProcessor&&) noexcept;
    NEProcessor& operator=(NEProcessor&&) noexcept;
    ~NEProcessor();

    /// The tokenised sentence with every entity written as one mark: "he has <<<<1|125|1>>>> cats".
    std::string MarkNETags(std::string_view sentence, const NE::PhraseTest& isPhrase = {}) const;

    /// The marked sentence with tags for its marks, "he has @integer cats". The entities go into the context.
    static std::string ExtractNETags(NEContext& context, std::string_view marked);

    /// The context's segments joined, with the translations of its entities for their tags.
    std::string NEPostProcess(const NEContext& context) const;

private:
    std::string fillTags(std::string text, std::vector<NE::NEInfo> entities) const;

    std::unique_ptr<NE::BaseNERecognizer> recognizer_;
    std::unique_ptr<NE::BaseNETranslator> translator_;
};

} // namespace trans
