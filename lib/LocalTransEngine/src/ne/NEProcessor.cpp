/*
 * Carries numbers around the decoder by swapping them for tags and back. The source language picks
 * the recognizer, the target language the translator. A sentence goes through MarkNETags, then
 * ExtractNETags, which fills the context's entities; once the context also has its translated
 * segments, NEPostProcess puts the entities' translations in place of the tags. State between the
 * calls lives in the caller's context.
 */
#include "engine/ne/NEProcessor.h"

#include "engine/ne/CnNERecognizer.h"
#include "engine/ne/CnNETranslator.h"
#include "engine/ne/EnNERecognizer.h"
#include "engine/ne/EnNETranslator.h"

#include <algorithm>

namespace trans {
namespace {

template <class Base, class Chinese, class English>
std::unique_ptr<Base> createFor(LanguageType language)
{
    switch (language) {
    case LanguageType::Chinese: return std::make_unique<Chinese>();
    case LanguageType::English: return std::make_unique<English>();
    default: return std::make_unique<Base>();
    }
}

std::string RemoveNETags(std::string text)
{
    for (const NE::Kind kind : NE::NETagList)
        text = RemoveAll(text, NE::NETagName(kind));
    return text;
}

} // namespace

NEProcessor::NEProcessor(LanguageType source, LanguageType target)
    : recognizer_(createFor<NE::BaseNERecognizer, NE::CnNERecognizer, NE::EnNERecognizer>(source)),
      translator_(createFor<NE::BaseNETranslator, NE::CnNETranslator, NE::EnNETranslator>(target))
{
}

NEProcessor::NEProcessor(NEProcessor&&) noexcept = default;
NEProcessor& NEProcessor::operator=(NEProcessor&&) noexcept = default;
NEProcessor::~NEProcessor() = default;

std::string NEProcessor::MarkNETags(std::string_view sentence, const NE::PhraseTest& isPhrase) const
{
    return recognizer_->Recognize(sentence, isPhrase);
}

std::string NEProcessor::ExtractNETags(NEContext& context, std::string_view marked)
{
    return NE::BaseNERecognizer::ReadMarkedSentence(marked, context.entities);
}

std::string NEProcessor::NEPostProcess(const NEContext& context) const
{
    std::string text;
    for (const PhraseMap& segment : context.segments) {
        // Both ends count: a segment from 3 to 5 takes the entities at 3, 4 and 5. The binary
        // searches need the entities in order of position.
        const auto first = std::ranges::lower_bound(context.entities, segment.start, {}, &NE::NEInfo::position);
        const auto last =
            std::ranges::upper_bound(first, context.entities.end(), segment.end, {}, &NE::NEInfo::position);
        AppendWord(text, fillTags(segment.text, {first, last}));
    }
    return JoinWords(SplitWords(RemoveNETags(text)));
}

std::string NEProcessor::fillTags(std::string text, std::vector<NE::NEInfo> entities) const
{
    // Replaces the first tag of the kind, so entities of one kind fill their tags from left to
    // right in the order given.
    const auto fill = [&](const NE::NEInfo& entity, NE::Kind kind) {
        const std::string_view tag = NE::NETagName(kind);
        const size_t found = text.find(tag);
        if (found != text.npos)
            text.replace(found, tag.size(), translator_->TranslateEntityByTag(entity, kind));
        return found != text.npos;
    };
    // Own kinds are served first, so that a leftover entity cannot take a tag that a later one
    // needs.
    std::vector<NE::NEInfo> homeless;
    for (NE::NEInfo& entity : entities) {
        if (!fill(entity, entity.type))
            homeless.push_back(std::move(entity));
    }
    // A phrase may translate one kind by another, such as a number by an ordinal in a date.
    for (const NE::NEInfo& entity : homeless) {
        // The first kind in list order that still has a tag wins; an entity that finds none is
        // dropped from the text.
        for (const NE::Kind kind : NE::NETagList) {
            if (fill(entity, kind))
                break;
        }
    }
    return text;
}

} // namespace trans
