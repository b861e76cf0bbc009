/*
 * Runs a beam search with one stack for each number of covered source words. The stacks are closed
 * in rising order and their hypotheses extended by open spans within reach; an extension covers
 * more words and so lands in a later stack, which keeps the pointers between hypotheses valid. An
 * estimate for the open words makes hypotheses with different coverage comparable. The best
 * complete hypothesis is then read back through its predecessors.
 */
#include "engine/search/Manager.h"

#include "engine/search/LexicalReordering.h"
#include "engine/search/SearchTrace.h"
#include "engine/unkprocess/UnknownWordProcess.h"

#include <algorithm>

namespace trans {
namespace {

// Walks from the last hypothesis to the initial one, whose null option ends the loop, so the
// phrases are gathered last to first and must be reversed.
std::vector<PhraseMap> collectPhraseMaps(const Hypothesis& last)
{
    std::vector<PhraseMap> phrases;
    for (const Hypothesis* hypothesis = &last; hypothesis->option; hypothesis = hypothesis->previous) {
        phrases.push_back({hypothesis->option->text, hypothesis->span.start, hypothesis->span.end});
        if (hypothesis->option->isUnknown)
            phrases.back().text += kUnknownWordMarker;
    }
    std::ranges::reverse(phrases);
    return phrases;
}

} // namespace

Manager::Manager(const Sentence& sentence, ModelSet& models, DecodeStep& step, Trace& trace)
    : sentence_(sentence), models_(models), trace_(trace), options_(sentence, step, models.settings.maxPhraseLength)
{
}

Manager::~Manager()
{
    // Done in the destructor, so that it also happens when a search throws, and just once when the
    // search is repeated.
    models_.languageModel.cleanUpAfterSentence();
}

std::vector<PhraseMap> Manager::processSentence(const ConstraintManager& constraints)
{
    std::vector<PhraseMap> phrases = search(constraints);
    // Pruning may have kept only hypotheses that the constraints do not let finish.
    if (phrases.empty())
        phrases = search(ConstraintManager());
    if (phrases.empty()) {
        for (int position = 0; position < sentence_.size(); ++position)
            phrases.push_back({std::string(sentence_.tokens[position]).append(kUnknownWordMarker), position, position});
    }
    return phrases;
}

/// No phrases when no way leads to the end.
std::vector<PhraseMap> Manager::search(const ConstraintManager& constraints)
{
    const Settings& settings = models_.settings;
    // Replaces whatever a failed first search left behind. The extra stack is for the initial
    // hypothesis, which covers nothing.
    stacks_.assign(sentence_.tokens.size() + 1, {settings.stackSize, settings.beamThreshold, settings.nBestSize});
    Hypothesis initial;
    // Only the state is wanted here: the value returned is dropped, as it would be the same for
    // all translations.
    if (sentence_.hasStart)
        models_.languageModel.getValue(initial.state, models_.sentenceStart);
    stacks_.front().addPrune(initial);

    for (int covered = 0; covered < sentence_.size(); ++covered) {
        for (const Hypothesis& hypothesis : stacks_[covered].close())
            processOneHypothesis(hypothesis, covered, constraints);
    }
    const auto complete = stacks_.back().close();
    if (complete.empty())
        return {};
    if (trace_.isOn())
        traceBestPath(complete.front(), sentence_, stacks_, trace_);
    return collectPhraseMaps(complete.front());
}

void Manager::processOneHypothesis(const Hypothesis& hypothesis, int covered, const ConstraintManager& constraints)
{
    // A negative distortion limit means none. A large one is cut to what is left of the sentence
    // before it is added, so the sum cannot overflow.
    const Settings& settings = models_.settings;
    const int size = sentence_.size();
    const int firstGap = hypothesis.coverage.firstGap();
    // A phrase that leaves the first gap open must end before this position.
    const int reach =
        settings.distortionLimit < 0 ? size : firstGap + std::min(settings.distortionLimit, size - firstGap);

    // With a limit of 6 and the first gap at 3, reach is 9: a phrase that starts at 3 may run on
    // to the end of the sentence, but one that starts at 5 must end at 8 or before. The first gap
    // is tried even with a limit of 0, which makes the search go strictly left to right.
    for (int start = firstGap; start == firstGap || start < reach; ++start) {
        const int stop = start == firstGap ? size : reach;
        for (int end = start; end < stop && end - start < settings.maxPhraseLength; ++end) {
            // Longer spans from this start would contain the covered position as well.
            if (hypothesis.coverage.isCovered(end))
                break;
            const SourceSpan span = {start, end};
            const TransOptList* options = options_.getTransOptList(span);
            if (options && constraints.check(hypothesis, span))
                extend(hypothesis, span, *options, stacks_[covered + span.length()]);
        }
    }
}

void Manager::extend(const Hypothesis& hypothesis, SourceSpan span, const TransOptList& options, HypothesisStack& stack)
{
    const Settings& settings = models_.settings;
    LanguageModel& languageModel = models_.languageModel;
    Hypothesis next{.previous = &hypothesis, .span = span, .coverage = hypothesis.coverage.with(span)};
    // The first gap equals the length only when every word is covered.
    const bool endsSentence = sentence_.hasEnd && next.coverage.firstGap() == sentence_.size();
    // Estimate and jump depend on the span but not on the option, so they are worked out once for
    // all options.
    const float future = estimateFutureScore(next.coverage, span);
    const float jump = settings.weights.distortion * static_cast<float>(distortionDistance(hypothesis.span, span));

    for (const TransOpt& option : options) {
        next.option = &option;
        next.score = hypothesis.score - jump + option.score +
                     lexicalReorderingScore(settings.reordering, hypothesis, option, span);
        // The language model is the dear part, and it can only lower the score.
        if (next.score + future < stack.worstScore())
            continue;
        // getValue moves the state on, so each option has to start again from that of the
        // hypothesis.
        next.state = hypothesis.state;
        float probability = languageModel.getValue(next.state, option.words);
        // The end is scored after the option's words, in the state they lead to.
        if (endsSentence)
            probability += languageModel.getValue(next.state, models_.sentenceEnd);
        next.score += settings.weights.languageModel * probability;
        next.totalScore = next.score + future;
        stack.addPrune(next);
    }
}

/// What the open stretches can be expected to score, less the jumps that it takes to visit them from left to right.
float Manager::estimateFutureScore(const SourceCoverage& coverage, SourceSpan last) const
{
    // With six words, 0 and 3 covered and 3 the latest, the gaps are 1-2 and 4-5. Going from 3
    // back to 1 costs 3 and from 2 on to 4 costs 1, so there are 4 jumps.
    float future = 0;
    int jumps = 0;
    for (int start = coverage.firstGap(); start < sentence_.size(); ++start) {
        if (coverage.isCovered(start))
            continue;
        // Beyond the last covered position all is open, so that gap reaches the end without a
        // scan.
        SourceSpan gap = {start, start > coverage.lastCovered() ? sentence_.size() - 1 : start};
        while (gap.end + 1 < sentence_.size() && !coverage.isCovered(gap.end + 1))
            ++gap.end;
        future += options_.futureScore(gap);
        jumps += distortionDistance(last, gap);
        last = gap;
        start = gap.end;
    }
    return future - models_.settings.weights.distortion * static_cast<float>(jumps);
}

} // namespace trans
