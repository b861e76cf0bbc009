/*
 * Prepares tokens for the search by looking up their ids and classes, then decides whether the
 * language model should treat them as a whole sentence or as a fragment.
 */
#include "engine/search/Sentence.h"

#include "engine/model/ModelSet.h"
#include "engine/text/Utf8.h"

namespace trans {
namespace {

constexpr std::size_t kLongestEnglishFragment = 4; // words
constexpr std::size_t kLongestChineseFragment = 6; // characters

bool isFragment(std::span<const std::string_view> tokens, LanguageType source)
{
    // Decoded because the Chinese limit counts characters, not bytes.
    std::u32string text;
    for (const std::string_view token : tokens)
        text += DecodeUtf8(token);
    // A mark inside a token counts too, so "3.5" is not a fragment.
    if (text.find_first_of(U".,?!:;。") != text.npos)
        return false;
    return (source == LanguageType::English && tokens.size() <= kLongestEnglishFragment) ||
           (source == LanguageType::Chinese && text.size() <= kLongestChineseFragment);
}

} // namespace

Sentence::Sentence(std::span<const std::string_view> words, LanguageType source, LanguageType target,
                   const ModelSet& models)
    : tokens(words), capitals(words.size())
{
    for (const std::string_view token : tokens) {
        ids.push_back(models.phraseTable.sourceVocabulary().getIndex(token));
        classes.push_back(models.settings.reorderConstraint ? getTokenClass(token, source) : TokenClass::Native);
    }
    // An empty list must leave here, before its front is read.
    if (tokens.empty() || !isFragment(tokens, source))
        return;
    hasEnd = false;
    // Without head words, or with English on neither side, a fragment keeps its start.
    if (models.headWords && (source == LanguageType::English || target == LanguageType::English))
        hasStart = models.headWords->contains(tokens.front());
}

} // namespace trans
