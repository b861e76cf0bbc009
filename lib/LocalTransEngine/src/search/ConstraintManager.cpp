/*
 * Restricts the order in which source spans may be translated. The constructor reads the sentence
 * once and turns its marks into walls, the clause breaks outside brackets, and zones, the closed
 * pairs and runs of foreign words. The search then calls check for a candidate span, which must
 * satisfy every wall and every zone given what the hypothesis has covered. An opening mark that is
 * never closed yields no zone, and the breaks noted inside it are dropped with it.
 */
#include "engine/search/ConstraintManager.h"

#include <algorithm>

namespace trans {
namespace {

/// A phrase may reach or pass a wall only when nothing is left open between `from` and the phrase.
bool wallAllows(int wall, int from, const SourceCoverage& coverage, SourceSpan span)
{
    // A wall before the first gap is already behind the search, and one after the span is not
    // reached yet.
    if (wall < coverage.firstGap() || wall > span.end)
        return true;
    // With the first gap at 2, a wall at 4 and the span 5 to 6, words 2 to 4 must be covered; 2 is
    // not, so the span is refused. A span from 2 to 5 leaves nothing before it and passes.
    const SourceSpan before = {std::max(from, coverage.firstGap()), std::min(wall, span.start - 1)};
    return coverage.countCovered(before) >= before.length();
}

bool isEllipsis(std::string_view mark)
{
    return mark == "…" || mark.starts_with("..");
}

} // namespace

ConstraintManager::ConstraintManager(const Sentence& sentence, const BasePuncUtil& punctuation, int distortionLimit)
    : distortionLimit_(distortionLimit)
{
    std::vector<Zone> open;
    int run = 0;
    // A single foreign word cannot be reordered within itself, so a zone needs a run of two.
    const auto endRun = [&](int position) {
        if (run >= 2)
            zones_.push_back({.span = {position - run, position - 1}, .isMonotone = true});
        run = 0;
    };
    for (int position = 0; position < sentence.size(); ++position) {
        switch (sentence.classes[position]) {
        case TokenClass::Punctuation:
            if (addMark(sentence, position, punctuation, open))
                endRun(position);
            else // It lies inside the run, whose zone would else begin too late.
                run += run > 0;
            break;
        case TokenClass::Foreign: ++run; break;
        // Numbers and tags lengthen a run that has begun, but never start one.
        case TokenClass::Number:
        case TokenClass::EntityTag: run += run > 0; break;
        case TokenClass::Native: endRun(position); break;
        }
    }
    // A run that reaches the end of the sentence meets no token that would close it.
    endRun(sentence.size());
}

bool ConstraintManager::addMark(const Sentence& sentence, int position, const BasePuncUtil& punctuation,
                                std::vector<Zone>& open)
{
    const std::string_view mark = sentence.tokens[position];
    const std::string_view innermost = open.empty() ? "" : sentence.tokens[open.back().span.start];
    const bool symmetric = punctuation.IsSymmetricPunc(mark);
    // A quote of the symmetric kind closes if the innermost open mark is the same, and opens
    // otherwise. Only the innermost mark is compared, so in "( [ )" the last mark closes nothing.
    if (symmetric ? mark == innermost : punctuation.IsPuncPair(innermost, mark)) {
        open.back().span.end = position;
        zones_.push_back(std::move(open.back()));
        open.pop_back();
    } else if (symmetric || punctuation.IsLeftPunc(mark)) {
        open.push_back({.span = {position, position}});
    } else if (punctuation.IsBreakPunc(mark) || isEllipsis(mark)) {
        (open.empty() ? walls_ : open.back().walls).push_back(position);
    } else {
        // A closing bracket without a partner still ends a foreign run; a mark of no known kind,
        // such as a hyphen, does not.
        return punctuation.IsRightPunc(mark);
    }
    return true;
}

bool ConstraintManager::check(const Hypothesis& hypothesis, SourceSpan span) const
{
    return std::ranges::all_of(walls_, [&](int wall) { return wallAllows(wall, 0, hypothesis.coverage, span); }) &&
           std::ranges::all_of(zones_, [&](const Zone& zone) { return allows(zone, hypothesis, span); });
}

bool ConstraintManager::allows(const Zone& zone, const Hypothesis& hypothesis, SourceSpan span) const
{
    const SourceCoverage& coverage = hypothesis.coverage;
    const auto [first, last] = zone.span;
    // Everything before the first gap is covered, so this zone is finished.
    if (last < coverage.firstGap())
        return true;
    const int covered = coverage.countCovered(zone.span);
    // A span outside the zone is allowed while the zone is untouched or complete, never when it is
    // half done.
    if (span.end < first || span.start > last)
        return covered == 0 || covered == zone.span.length();

    if (covered == 0) {
        // A zone is entered at its start, and out of turn only if it can be finished within the distortion limit.
        const bool tooFar = distortionLimit_ >= 1 && span.start != coverage.firstGap() && last >= span.end &&
                            last - coverage.firstGap() >= distortionLimit_;
        // With a limit of 6, the first gap at 2 and a zone from 5 to 9, a phrase at 5 to 6 is
        // refused, since 9 - 2 = 7. A span that starts before the zone may run into it.
        return !tooFar && span.start <= first;
    }
    // Inside a foreign run the next phrase must directly follow the one translated last.
    if (zone.isMonotone)
        return span.start == hypothesis.span.end + 1;
    // A phrase that reaches the zone's end must leave no hole before it. In a zone from 3 to 8
    // with two words covered, it may start at 5 at the latest.
    if (span.end >= last)
        return span.start <= first + covered;
    // Breaks inside the brackets act as walls too, but look back no further than the start of the
    // zone.
    return std::ranges::all_of(zone.walls, [&](int wall) { return wallAllows(wall, zone.span.start, coverage, span); });
}

} // namespace trans
