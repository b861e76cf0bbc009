/*
 * Picks, by source and target language, the steps that a sentence goes through around the decoder.
 * The constructor loads the word lists, and the other methods branch on the same two languages, so
 * a change to a branch may need a change to the loading as well. The order is splitSentences(),
 * tokenize(), the decoder, postProcess() and detokenize(). These are all const and only read what
 * the constructor loaded.
 */
#include "engine/LanguageSteps.h"

#include "engine/config/Fields.h"
#include "engine/config/PackError.h"
#include "engine/split/CChSnSplitter.h"
#include "engine/tokenize/CCommonTokenize.h"
#include "engine/tokenize/CEnglishTokenize.h"
#include "engine/tokenize/CFrenchTokenize.h"
#include "engine/truecase/CnTrueCase.h"

namespace trans {

using enum LanguageType;

LanguageSteps::LanguageSteps(LanguageType source, LanguageType target, const std::filesystem::path& folder)
    : source_(source), target_(target)
{
    // The load call is itself the argument, so it has already run when its result is tested. The
    // first list that fails ends the construction, and the later ones are not tried.
    const auto require = [&](bool loaded, const std::string& what) {
        if (!loaded)
            throw PackError("Can not load " + what + " from " + folder.string());
    };
    if (source == Chinese)
        require(t2s_.LoadT2SMap(folder / "t2s.properties"), "t2s.properties");
    if (target == French)
        require(frenchCase_.init(folder), "frWord.dic and frBiWord.dic");
    if (target == English)
        require(englishCase_.init(folder), "engWord.dic and engBiWord.dic");
    if (source == Japanese || target == English || target == French)
        require(unknownWords_.init(folder, source, target), source == Japanese ? "t2s.properties" : "pinyin.utf8");
    if (source == English)
        require(englishSplitter_.init(folder), "HONORIFICS");
}

std::vector<std::string> LanguageSteps::splitSentences(std::string_view line) const
{
    // The splitters get '\n' as the mark between sentences, and the loop below cuts at it again.
    // Empty pieces are dropped, so a blank line gives an empty list.
    const std::string text = source_ == Chinese || source_ == Japanese ? CChSnSplitter::split(line, '\n')
                                                                       : englishSplitter_.split(line, '\n');
    std::vector<std::string> sentences;
    for (const std::string_view piece : fields::split(text, "\n")) {
        if (const std::string_view sentence = fields::trim(piece); !sentence.empty())
            sentences.emplace_back(sentence);
    }
    return sentences;
}

std::string LanguageSteps::tokenize(std::string_view sentence) const
{
    switch (source_) {
    // The conversion comes before the tokenizer, so every later step works on the converted
    // characters.
    case Chinese: return CCommonTokenize::postprecess(t2s_.ConvertT2S(sentence));
    case English: return CEnglishTokenize::postprecess(sentence);
    case French: return CFrenchTokenize::postprecess(sentence);
    default: return CCommonTokenize::postprecess(sentence);
    }
}

std::string LanguageSteps::processUnknownWords(std::string_view decoded, Trace& trace) const
{
    if (source_ == Japanese)
        return trace.AddTrace("SimpleTrans", unknownWords_.simple_trans(decoded));
    // Only Chinese into a language other than Japanese goes on to the number and pinyin steps.
    if (source_ != Chinese || target_ == Japanese)
        return trace.AddTrace("UNKTrans", UnknownWordProcess::remove_unk_tags(decoded));
    // Numbers come first, while trans_number() can still see the characters that to_pinyin() may
    // rewrite.
    const std::string text = trace.AddTrace("CNumTrans", UnknownWordProcess::trans_number(decoded, source_, target_));
    return trace.AddTrace("PinYinTrans", unknownWords_.to_pinyin(text));
}

std::string LanguageSteps::postProcess(std::string_view decoded, std::string_view casedSource, Trace& trace) const
{
    std::string text = processUnknownWords(decoded, trace);
    // This step can be followed by a second one for the target: "c2e" runs CnTrueCase and then the
    // English step on its result, "e2c" runs CnTrueCase alone, and "j2c" runs neither.
    if (source_ != Japanese && source_ != Korean && target_ != Japanese)
        text = trace.AddTrace("CnTrueCase", CnTrueCase(casedSource, text));
    switch (target_) {
    case English: return trace.AddTrace("EnTrueCase", englishCase_.process(text));
    case French: return trace.AddTrace("FrTrueCase", frenchCase_.process(text));
    default: return text;
    }
}

std::string LanguageSteps::detokenize(std::string_view tokens, Trace& trace) const
{
    switch (target_) {
    case English: return trace.AddTrace("DeTokenize", CEnglishTokenize::detokenize(tokens));
    case French: return trace.AddTrace("DeTokenize", CFrenchTokenize::detokenize(tokens));
    default:
        // Chinese, Japanese and Korean share one call; only the step's name in the trace differs.
        return trace.AddTrace(target_ == Chinese ? "DeSegment" : "DeTokenize", CCommonTokenize::detokenize(tokens));
    }
}

std::string_view LanguageSteps::sentenceSeparator() const
{
    return target_ == Chinese || target_ == Japanese ? "" : " ";
}

} // namespace trans
