/*
 * Loads the models that the settings name, with the optional word lists, and looks up the sentence
 * marks.
 */
#include "engine/model/ModelSet.h"

#include "engine/text/Words.h"

namespace trans {
namespace {

using OptionalPath = std::optional<std::filesystem::path>;

TextPhraseTable loadPatchTable(const OptionalPath& path)
{
    return path ? TextPhraseTable(*path) : TextPhraseTable();
}

// The words are copied into strings because the mapping ends with this function.
std::optional<std::set<std::string, std::less<>>> loadHeadWords(const OptionalPath& path)
{
    if (!path)
        return std::nullopt;
    const MappedFile file(*path);
    const auto words = SplitWords(file.bytes());
    return std::set<std::string, std::less<>>(words.begin(), words.end());
}

} // namespace

// Members are initialised in the order of their declaration: settings comes first since the others
// read it, and phraseTable precedes the two marks looked up in it.
ModelSet::ModelSet(Settings given)
    : settings(std::move(given)), languageModel(settings.languageModel, settings.ngramOrder),
      phraseTable(settings.phraseTable, settings.weights.translation.size(), settings.weights.reordering.size()),
      whitePatch(loadPatchTable(settings.whitePatch)), blackPatch(loadPatchTable(settings.blackPatch)),
      headWords(loadHeadWords(settings.headWords)), sentenceStart(phraseTable.targetVocabulary().getIndex("<s>")),
      sentenceEnd(phraseTable.targetVocabulary().getIndex("</s>"))
{
}

} // namespace trans
