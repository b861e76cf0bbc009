/*
 * Takes a text through a loaded pair and puts the translated sentences back together line by line.
 * translateLines() splits the whole text before it translates anything, because the progress
 * callback is told the total from the start. translateSentence() then handles one sentence at a
 * time, and all sentences add to the same trace.
 */
#include "engine/Pipeline.h"

#include "engine/config/Fields.h"
#include "engine/punc/SmartPunctuation.h"
#include "engine/text/Words.h"

namespace trans {

// `settings` is moved into the decoder, so the folder has to be read back from there. This relies
// on `decoder_` being declared before `steps_`.
Pipeline::Pipeline(Settings settings, LanguageType source, LanguageType target)
    : source_(source), decoder_(std::move(settings), source, target),
      steps_(source, target, decoder_.settings().commonDictFolder), entities_(source, target)
{
}

Translation Pipeline::translateLines(std::string_view text, const Progress& progress)
{
    if (text.ends_with('\n'))
        text.remove_suffix(1);
    std::vector<std::vector<std::string>> lines;
    std::size_t sentenceCount = 0;
    for (const std::string_view line : fields::split(text, "\n"))
        sentenceCount += lines.emplace_back(steps_.splitSentences(line)).size();

    Translation result{.trace = Trace(decoder_.settings().isTracing)};
    std::size_t done = 0;
    for (const auto& line : lines) {
        // The break is added even when a line has no sentences, so blank lines keep their place.
        if (&line != &lines.front())
            result.text += '\n';
        for (const std::string& sentence : line) {
            if (&sentence != &line.front())
                result.text += steps_.sentenceSeparator();
            result.text += translateSentence(sentence, result.trace);
            ++done;
            // A refusal after the last sentence is ignored, since the result is already complete.
            // An earlier one returns the text translated so far.
            if (progress && !progress(done, sentenceCount) && done < sentenceCount) {
                result.status = Status::Cancelled;
                return result;
            }
        }
    }
    return result;
}

std::string Pipeline::translateSentence(std::string_view sentence, Trace& trace)
{
    const Settings& settings = decoder_.settings();
    std::string cased = trace.AddTrace("SegmentInfo", steps_.tokenize(sentence));
    const auto isPhrase = [this](auto tokens) { return decoder_.knowsPhrase(tokens); };
    if (settings.neProcess)
        cased = trace.AddTrace("NEPreProc", entities_.MarkNETags(cased, isPhrase));
    // From here there are two versions: the lower-case text is what gets decoded, while `cased`
    // keeps the capitals for the decoder and postProcess(). The end mark below goes into the first
    // only.
    std::string text = trace.AddTrace("LowCaseInfo", LowerCaseAscii(cased));
    const bool addedEndMark = settings.smartPunctuation && AddEndPuncIfMissing(text, source_);

    NEContext context;
    text = NEProcessor::ExtractNETags(context, text);
    // The same context carries what ExtractNETags() found and the decoder's phrases, and
    // NEPostProcess() needs both.
    context.segments = decoder_.decode(SplitWords(text), SplitWords(cased), trace);
    if (settings.neProcess) {
        text = trace.AddTrace("NEPostProc", entities_.NEPostProcess(context));
    } else {
        text.clear();
        for (const PhraseMap& phrase : context.segments)
            AppendWord(text, phrase.text);
    }

    text = steps_.postProcess(text, cased, trace);
    // Only a mark added above is removed, so one that the sentence brought itself stays.
    if (addedEndMark)
        text = RemoveAddedEndPunc(text);
    return steps_.detokenize(JoinWords(SplitWords(text)), trace);
}

} // namespace trans
